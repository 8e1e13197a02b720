import { request, showToast } from '@/common/helper'
import { askUser } from '@/platform/dialogs'
import { launch } from '@/platform/launch'
import { installPackage } from '@/platform/packages'

/** What the server says about the current version of an app. */
export interface AppVersion {
  version: string
  /** Release notes; "@" stands for a line break. */
  updateContent: string
  /** "1" when the update is to be offered. */
  showUpdate: string
  /** Address of the installation package. */
  url: string
}

/** Asks for the current version of this app ("1") or of the camera companion app ("2"). */
export function requestAppVersion(status: '1' | '2', type = launch.platform): Promise<AppVersion> {
  return request('api/appversion/updateapp', { type, status })
}

/** Offers the server's version of this app when it is another one. */
export async function offerUpdate({ version, updateContent, showUpdate, url }: AppVersion): Promise<void> {
  if (version === launch.version || showUpdate !== '1') return showToast('当前为最新版本')
  const accepted = await askUser((updateContent ?? '').replaceAll('@', '\n'), {
    title: `发现新版本 ${version}`,
    confirmText: '立即更新',
    cancelText: '暂不更新',
    cancelColor: '#007fff',
    align: 'left',
  })
  if (accepted) installPackage(url)
}
