import type { Locator } from '@playwright/test'
import { meetingsOf } from '../server/blocks/meetings/meetings'
import { roomOf } from '../server/blocks/meetings/steps'
import type { Platform } from '../server/machinery/platform'
import { type App, expect } from './app'

const room = 'pages/task/videoonline/liveroom_with_from'
/** The room without a form. */
export const plainRoom = 'pages/task/videoonline/liveroom'

/** Opens the form over the video of the room that is being entered. */
export async function openRoomForm(app: App): Promise<Locator> {
  await app.tap('查看', app.on(room))
  return app.page.getByRole('dialog').filter({ hasText: '项目名称' })
}

/** Sends the form over the video with this button, which leads out of the room. */
export async function sendRoomForm(app: App, form: Locator, button: string): Promise<void> {
  await app.tap(button, form)
  await expect(app.on(room)).toBeHidden()
}

export async function giveOpinion(app: App, form: Locator, button: '同意' | '不同意'): Promise<void> {
  await form.getByPlaceholder('请输入意见').fill(`视频核实，${button}`)
  await sendRoomForm(app, form, button)
}

/** Chooses a participant whose name doesn't come: this button sends nothing until it has been asked for again. */
export async function chooseWithoutName(
  app: App,
  platform: Platform,
  party: string,
  name: string,
  button: string,
) {
  platform.once('orvex/videoonline/userInfo-list', () => new Response('', { status: 500 }))
  await app.tap('选择参会人员')
  await app.shown.getByRole('tab', { name: party }).click()
  await app.shown.getByText(name).click()
  await app.shown.getByRole('button', { name: '确定' }).click()
  await expect(app.shown.getByPlaceholder('已选择1人')).toBeVisible()
  await app.refused(button, '参会人员姓名尚未获取')
  await app.shown.getByRole('button', { name: '点击重试' }).click()
  await expect(app.shown.getByPlaceholder('请选择参会人员')).toHaveValue(name)
}

export function runningMeeting(platform: Platform) {
  const meeting = meetingsOf(platform).find(({ status }) => status === '1')!
  return { ...roomOf(meeting), asked: { path: 'orvex/videoonline/start', data: { id: meeting.id } } }
}

/** Logs somebody in and opens the room with what the entry to a meeting leaves in storage. */
export async function join(app: App, platform: Platform, person: { account: string }) {
  const { appId, roomId, asked } = runningMeeting(platform)
  await app.logIn(person)
  await store(app, {
    VIDEO_TITLE: '视频查勘',
    TEMP_APP_ID: appId,
    TEMP_ROOM_NUM: roomId,
    TEMP_USER_SIGN: 'signed',
    TEMP_ROOM_ASKED: asked,
  })
  await app.open(plainRoom)
}

export const store = (app: App, values: object) =>
  app.page.evaluate((values) => {
    for (const [key, value] of Object.entries(values)) localStorage.setItem(key, JSON.stringify(value))
  }, values)

export const pictureOf = (app: App, { account }: { account: string }) =>
  app.shown.getByRole('figure').filter({ hasText: account }).locator('video')

/** Two looks at the picture differ. */
export async function expectMoving(video: Locator) {
  // Browsers pause what nobody sees.
  await video.scrollIntoViewIfNeeded()
  const moves = () =>
    video.evaluate(async (element: HTMLVideoElement) => {
      const look = () => {
        const canvas = document.createElement('canvas')
        canvas.getContext('2d')?.drawImage(element, 0, 0)
        return canvas.toDataURL()
      }
      const first = look()
      await new Promise((resolve) => setTimeout(resolve, 150))
      // An element that waits for its first picture is empty, which moves nothing.
      return element.readyState >= element.HAVE_CURRENT_DATA && look() !== first
    })
  await expect.poll(moves, { timeout: 40_000 }).toBe(true)
}

/** Opens the next camera, which is this one. */
export async function switchTo(app: App, camera: string): Promise<void> {
  const presentCamera = () =>
    pictureOf(app, { account: '我' }).evaluate(
      (video: HTMLVideoElement) => (video.srcObject as MediaStream).getVideoTracks()[0]?.label,
    )
  await app.tap('切换镜头')
  await expect.poll(presentCamera, { timeout: 20_000 }).toBe(camera)
}
