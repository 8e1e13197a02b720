import { baseIp } from '@/common/settings'
import { launch } from '@/platform/launch'
import { keepStorage } from '@/platform/permissions'

/** The app's one way to the platform's server, with the small things that every page needs beside it. */

export { androidAPKIp, baseIp, orvexAPP } from '@/common/settings'
// `setTime`, `requestAsync` and `requestAsyncParam` are part of what this layer offers: they stay, though no page uses them.
export { dateUtils, setTime } from '@/common/dates'
export { getUuid, sqlvalid } from '@/common/util'
export { doWithout, latest, RequestFailure } from './failure'
export { fail, serverTrouble, type Sending } from './http'
export { login, opensSession, request, requestAsync, requestAsyncParam, requestParam } from './request'
export { requestNumberedPage, requestPage, type PageOf } from './pages'
export {
  putVideoOnPhone,
  showProgress,
  uploadBeside,
  uploadCardAndIdFile,
  uploadFile,
  uploadFlightImgFile,
  uploadImgFile,
  uploadTo,
  type StoredFile,
} from './upload'
export { downloadFile, openDocument } from './download'
export { showToast } from './toast'

/** The whole address of a stored file, of which some records keep only the path. */
export function addBaseUrl(address?: string | null): string {
  if (!address) return ''
  return address.length > 4 && address.startsWith('http') ? address : baseIp + address
}

/** On Android, asks for lasting storage when the app has none yet. */
export function getStoragePerrsion(): void {
  if (launch.platform === 'android') void keepStorage()
}
