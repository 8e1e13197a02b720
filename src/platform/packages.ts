import { fileNameOf, isWebAddress, saveFile } from './files'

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

/** Like `installPackage`, for one from the platform's own host: tells how far it is, and hands over only a whole one. False when none came. */
export function fetchPackage(url: string, onProgress: (percent: number) => void): Promise<boolean> {
  return new Promise((resolve) => {
    const download = new XMLHttpRequest()
    download.open('GET', url)
    download.responseType = 'blob'
    const isPackage = () => download.status === 200
    download.onprogress = ({ loaded, total }) =>
      isPackage() && total && onProgress(Math.floor((loaded / total) * 100))
    download.onloadend = () => {
      const type = 'application/vnd.android.package-archive'
      if (isPackage()) void saveFile(new File([download.response], fileNameOf(url), { type }))
      resolve(isPackage())
    }
    download.send()
  })
}
