import { request, showToast } from '@/common/helper'
import { same } from '@/common/util'
import { askUser, hideLoading, showLoading } from '@/platform/dialogs'
import { launch } from '@/platform/launch'
import { installPackage } from '@/platform/packages'
import { topPage } from '@/platform/pages'
import { takeNewVersion } from '@/platform/updates'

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

/** Asks for the current version of this app ("1") or of the camera companion app ("2"); an answer may name none. */
export async function requestAppVersion(
  status: '1' | '2',
  type = launch.platform,
): Promise<AppVersion | undefined> {
  const current = await request<AppVersion | null>('api/appversion/updateapp', { type, status })
  return isText(current?.version) ? current : undefined
}

/** Offers the server's version of this app when it is another one. */
export async function offerUpdate({ version, updateContent, showUpdate, url }: AppVersion): Promise<void> {
  if (version === launch.version || !same(showUpdate, '1')) return showToast('当前为最新版本')
  const accepted = await askUser(isText(updateContent) ? updateContent.replaceAll('@', '\n') : '', {
    title: `发现新版本 ${version}`,
    confirmText: '立即更新',
    cancelText: '暂不更新',
    cancelColor: '#007fff',
    align: 'left',
    lasting: true,
  })
  if (accepted) await update(url)
}

/** A new version of the web app comes first; the package is for a phone that finds none. */
async function update(packageUrl: string): Promise<void> {
  const page = topPage.value
  const stillHere = () => topPage.value === page
  showLoading('正在更新...')
  if (await takeNewVersion(stillHere)) return
  hideLoading()
  // A phone starts a download only right after a tap.
  const tapped = navigator.userActivation?.isActive !== false
  if (stillHere() && (tapped || (await askUser('是否下载安装包？')))) installPackage(packageUrl)
}

const isText = (value: unknown): value is string => typeof value === 'string' && value !== ''
