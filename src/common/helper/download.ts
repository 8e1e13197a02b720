import { hideLoading, showLoading } from '@/platform/dialogs'
import { canShow, fetchFile, openAddress, saveFile, showFile } from '@/platform/files'
import { showToast } from './toast'

/** Downloads a file and keeps it on the phone. A PDF is shown too; the phone opens office files from its downloads. */
export async function downloadFile(url: string, name?: string): Promise<void> {
  const fetched = await download(url)
  if (!fetched) return
  const file = new File([fetched], name?.split(/[\\/]/).pop() || fetched.name, { type: fetched.type })
  if ((await save(file)) && file.name.endsWith('.pdf')) setTimeout(() => showFile(file), 1500)
}

/** Shows an attachment that is a PDF or a picture; any other is kept on the phone. */
export async function openDocument(url: string): Promise<void> {
  const file = await download(url)
  if (!file) return
  if (canShow(file)) await showFile(file)
  else await save(file)
}

/** Where the host doesn't let the app read the file, the browser gets its address: nobody knows how that ends. */
async function download(url: string): Promise<File | undefined> {
  showLoading('下载中...')
  const file = await fetchFile(url).catch(() => undefined)
  hideLoading()
  if (file instanceof File) return file
  if (file === 'unreadable') await openAddress(url)
  else showToast('下载失败')
  return undefined
}

/** Whoever has put the file somewhere is told no more of it. */
async function save(file: File): Promise<boolean> {
  const isAmongDownloads = await saveFile(file)
  if (isAmongDownloads) {
    showToast('下载成功')
    showToast(file.name)
  }
  return isAmongDownloads
}
