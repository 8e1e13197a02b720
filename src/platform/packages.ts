import { isWebAddress } from './files'

/** Hands an installation package to the phone, which downloads it and offers to install it. */
export function installPackage(url: string): void {
  if (!isWebAddress(url)) return
  const link = document.createElement('a')
  link.href = url
  link.download = ''
  // An address of another host that fails would otherwise put its error page in the place of the app.
  link.target = '_blank'
  link.click()
}
