import { plansOf } from '../server/features/plans/plans'
import { beginWork, signinsOf } from '../server/features/sign-ins/signins'
import type { Platform } from '../server/machinery/platform'
import { type App, expect, people } from './app'

interface Watched {
  cameras: MediaStream[]
  sides: unknown[]
  lens?: 'covered' | 'refused'
}

/** Keeps an eye on the cameras that the app opens, and lets a test cover or refuse them. */
export async function watchCameras({ page }: App) {
  await page.addInitScript(() => {
    const watched: Watched = Object.assign(window, { cameras: [], sides: [] })
    const open = navigator.mediaDevices?.getUserMedia.bind(navigator.mediaDevices)
    const darkness = () => {
      const canvas = Object.assign(document.createElement('canvas'), { width: 640, height: 480 })
      setInterval(() => canvas.getContext('2d')?.fillRect(0, 0, 640, 480), 100)
      return canvas.captureStream()
    }
    if (!open) return
    navigator.mediaDevices.getUserMedia = async (wanted) => {
      if (watched.lens === 'refused') throw new DOMException('', 'NotAllowedError')
      const stream = watched.lens === 'covered' ? darkness() : await open(wanted)
      watched.cameras.push(stream)
      watched.sides.push((wanted?.video as MediaTrackConstraints).facingMode)
      return stream
    }
  })
  return {
    /** How many cameras have their light on. */
    lit: () =>
      page.evaluate(() => (window as unknown as Watched).cameras.filter(({ active }) => active).length),
    sides: () => page.evaluate(() => (window as unknown as Watched).sides),
    set: (lens?: Watched['lens']) => page.evaluate((lens) => void Object.assign(window, { lens }), lens),
  }
}

/** Has one picture taken, and answers the dialog that follows it. */
export async function showFace(app: App, dialog: string, answer: string): Promise<void> {
  await app.shown.getByRole('button', { name: /^(开始|继续|再次)识别$/ }).click()
  await expect(app.dialog).toContainText(dialog, { timeout: 15_000 })
  await app.dialog.getByRole('button', { name: answer }).click()
  await expect(app.dialog).toBeHidden()
}

/** Today's sign-in of the user and these workers. */
export function signInWith(platform: Platform, workerId: string) {
  const plan = Object.assign(plansOf(platform, 'js')[1], {
    constId: people.worker.id,
    specialId: '',
    workerId,
  })
  beginWork(platform, plan)
  return signinsOf(platform)[0]
}

/** Opens a page with what its opener would have left in storage. */
export async function openWith(app: App, route: string, keys: Record<string, unknown>) {
  await app.page.evaluate((values) => {
    for (const [key, value] of Object.entries(values)) localStorage.setItem(key, JSON.stringify(value))
  }, keys)
  await app.open(route)
}
