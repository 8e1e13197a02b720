import type { Locator } from '@playwright/test'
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
