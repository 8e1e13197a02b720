import { showToast } from '@/common/helper'
import { rememberedPassword } from '@/common/remembered-password'
import { androidAPKIp, cameraAppId, orvexAPP, siblingAppId } from '@/common/settings'
import { startApp } from '@/platform/apps'
import { toastText } from '@/platform/dialogs'
import { launch } from '@/platform/launch'
import { installPackage } from '@/platform/packages'
import { getStorage } from '@/platform/storage'

/** The apps that work beside this one: each is started, or fetched when the phone doesn't have it. */

/** The sibling construction app, which logs the same user in. */
export async function chooseAPP(): Promise<void> {
  const login = {
    username: getStorage('user_name'),
    password: await rememberedPassword(),
    code: '',
    isUserCode: 1,
  }
  if (await isThere(siblingAppId, login)) return
  if (launch.platform === 'ios') {
    return showToast('当前澜岫助手未安装,苹果版本请扫描衡筑V4电脑端登录界面苹果二维码下载最新版本！')
  }
  toastText('澜岫助手未安装,开始后台下载...')
  installPackage(orvexAPP)
}

/** The camera companion app on Android. */
export async function openCameraApp(
  extras: Record<string, string>,
  download: (url: string) => unknown = installPackage,
): Promise<void> {
  if (await isThere(cameraAppId, extras)) return
  toastText('app未安装,开始后台下载')
  await download(`${androidAPKIp}app-release.apk`)
}

/** Starts an app, if the phone has it. */
async function isThere(packageId: string, extras: Record<string, string | number>): Promise<boolean> {
  const outcome = await startApp(packageId, extras)
  if (outcome === 'failed') toastText('打开失败')
  return outcome !== 'missing'
}
