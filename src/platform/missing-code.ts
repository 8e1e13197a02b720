import { ref } from 'vue'
import { askUser, showLoading, toastText } from './dialogs'
import { takeNewVersion } from './updates'

/** The server has removed the files of the version that runs here. */
export const isOutdated = ref(false)

let failures = 0
/** Whether somebody waits for what has failed. Files that are asked for twice at a time fail with one error. */
const awaited = new WeakMap<Error, boolean>()

/** For the failure of what is fetched ahead: nobody is waiting for it, so nobody is interrupted. */
export const keepQuiet = (failure: Error) => void (awaited.has(failure) || awaited.set(failure, false))

/** For the failure of a page that its user has opened, perhaps while the same file was being fetched ahead. */
export function speakUp(failure: Error): never {
  awaited.set(failure, true)
  throw failure
}

/** Tells whoever waits for a part of the app that doesn't arrive; where only a restart can bring it, that is offered. */
export function watchForMissingCode(): void {
  addEventListener('vite:preloadError', async ({ payload }) => {
    const failsAgain = ++failures > 1
    const files = await filesOnServer()
    if (awaited.get(payload) === false) return
    if (files === 'removed') {
      isOutdated.value = true
      await offerRestart('应用已有新版本，更新后请重新登录', '发现新版本', '立即更新')
    } else if (failsAgain && (files === 'there' || navigator.serviceWorker?.controller)) {
      // An older browser never asks again for a script that has failed once.
      await offerRestart('应用没有加载完整，重新启动后请再次登录', '提示', '重新启动')
    } else {
      toastText('应用没有加载完整，请检查网络后重试')
    }
  })
}

/** Asks for this very script, whose name changes with every version. The service worker lets a HEAD pass. */
async function filesOnServer(): Promise<'there' | 'removed' | 'unknown'> {
  const answer = await fetch(import.meta.url, { method: 'HEAD', cache: 'no-store' }).catch(() => undefined)
  if (!answer || answer.status >= 500) return 'unknown'
  // Some hosts answer with a page of their own for what they don't have.
  return answer.ok && /script/.test(answer.headers.get('Content-Type') ?? '') ? 'there' : 'removed'
}

async function offerRestart(message: string, title: string, confirmText: string): Promise<void> {
  if (!(await askUser(message, { title, confirmText, lasting: true }))) return
  showLoading('正在更新...')
  if (!(await takeNewVersion(() => true))) location.reload()
}
