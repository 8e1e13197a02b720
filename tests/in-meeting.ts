import type { Locator } from '@playwright/test'
import type { Platform } from '../server/machinery/platform'
import { type App, expect } from './app'

const room = 'pages/task/videoonline/liveroom_with_from'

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
