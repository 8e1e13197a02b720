import { hideLoading, showLoading } from '@/platform/dialogs'
import { fetchFile, openDocument, saveFile } from '@/platform/files'
import { showToast } from './toast'

const documents = ['doc', 'xls', 'ppt', 'pdf', 'docx', 'xlsx', 'pptx']

/** Downloads a file, keeps it on the phone and opens it when it is a document. */
export async function downloadFile(url: string): Promise<void> {
  showLoading('下载中...')
  let file: File
  try {
    file = await fetchFile(url)
    saveFile(file)
  } catch {
    return showToast('下载失败')
  } finally {
    hideLoading()
  }
  showToast('下载成功')
  showToast(file.name)
  const kind = file.name.split('.').slice(1).at(-1) ?? ''
  if (documents.includes(kind)) setTimeout(() => openDocument(file), 1500)
}
