import { isWebAddress } from './files'

/** Hands an installation package to the phone, which downloads it and offers to install it. */
export function installPackage(url: string): void {
  if (!isWebAddress(url)) return
  const link = document.createElement('a')
  link.href = url
  link.download = ''
  link.click()
}
