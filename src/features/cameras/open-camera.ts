import { cameraAppScheme, cameraAppStore } from '@/common/settings'
import { openCameraApp } from '@/features/partner-apps/partner-apps'
import { openApp } from '@/platform/apps'
import { toastText } from '@/platform/dialogs'
import { launch } from '@/platform/launch'
import { fetchPackage } from '@/platform/packages'
import { navigateTo } from '@/platform/pages'
import { setStorage } from '@/platform/storage'
import { isNewer, type Camera } from './camera'

/** `version` is the companion app's current one, which tells it whether to update itself. */
export async function startLive(camera: Camera, version = ''): Promise<void> {
  const page = launch.platform === 'ios' ? 'video_ios_preview_new' : 'video_preview_new'
  if (isNewer(camera)) openPage(page, camera)
  else await handOver(camera, 'video', { type: '0', version })
}

export async function startPlayback(camera: Camera, version = ''): Promise<void> {
  const times = { 'bind-time': camera.createTime ?? '', 'unbind-time': camera.unbindTime ?? '' }
  if (isNewer(camera)) openPage('video_back_new', camera)
  else await handOver(camera, 'playback', { ...times, type: '1', version })
}

function openPage(page: string, camera: Camera): void {
  setStorage('temp_video_params', camera)
  setStorage('cameraIndexCode', camera.deviceId ?? '')
  navigateTo(`pages/apps/monitor/${page}`)
}

async function handOver(camera: Camera, iosPath: string, androidExtras: Record<string, string>) {
  const { platform } = launch
  if (platform === 'android') return openCameraApp({ ...extrasOf(camera), ...androidExtras }, download)
  if (platform !== 'ios') return toastText('V3摄像头只能在安卓手机或iPhone上播放')
  if (await openApp(`${cameraAppScheme}://${iosPath}?${queryOf(camera)}`)) return
  toastText('app未安装,跳转App Store下载安装')
  await openApp(cameraAppStore)
}

const extrasOf = (camera: Camera) => ({
  'titlebar-color': '#FF0000',
  'device-id': camera.deviceId ?? '',
  'device-name': camera.deviceName ?? '',
  'project-name': camera.name ?? '',
  'construct-name': camera.constName ?? '',
  'unit-type-str': camera.unitTypeStr ?? '',
})

function queryOf({ name, constName, deviceName, unitTypeStr, deviceId }: Camera): string {
  const values = {
    name,
    danwei: constName,
    shebei: deviceName,
    fenxiang: unitTypeStr,
    cameraSyscode: deviceId,
  }
  return Object.entries(values)
    .map(([key, value]) => `${key}=${encodeURIComponent(value ?? '')}`)
    .join('&')
}

let downloading = false

/** A tap on another camera doesn't fetch the package a second time. */
async function download(url: string): Promise<void> {
  if (downloading) return
  downloading = true
  const hasCome = await fetchPackage(url, (percent) => toastText(`澜岫工程工具下载进度:${percent}%`))
  downloading = false
  if (!hasCome) toastText('下载失败')
}
