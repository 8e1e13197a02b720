import type { Person } from '../server/blocks/persons/people'
import type { Platform } from '../server/machinery/platform'
import { expect, type App } from './app'
import { video } from './files'

/** What the journeys of sign-ins and pourings do again and again. */

export const taskUser = ({ id }: Person) => `taskUser_${id}`

export const bodies = (platform: Platform, path: string) =>
  platform.sent(path).map(({ body }) => body as Record<string, string>)

export const fill = (app: App, field: string, text: string) =>
  app.shown.getByLabel(field, { exact: true }).fill(text)

export async function isRefused(app: App, button: string, text: string) {
  await app.tap(button)
  await expect(app.toast(text)).toBeVisible()
}

/** Opens the newest task of this kind in a project, on a phone where the inbox shows. */
export async function openTask(app: App, project: { name: string }, kind: string) {
  await app.openProject(project)
  await app.taskCard(kind).first().click()
  await expect(app.shown).toContainText('项目名称')
}

/** Taps a button that ends a step, and tells what was decided. */
export async function decide(app: App, platform: Platform, button: string, question?: string) {
  const sent = () => bodies(platform, 'blade-flow/work/complete-task')
  const before = sent().length
  const route = await app.shown.getAttribute('data-route')
  await app.tap(button)
  if (question) await app.confirm(question)
  await expect(app.on(route!)).toBeHidden()
  expect(sent()).toHaveLength(before + 1)
  const { flag, comment, variables } = sent().at(-1)!
  return { flag, comment, variables: variables as unknown as Record<string, string> }
}

/** Records the video of a place with the camera. */
export function record(app: App, place: ReturnType<App['on']>) {
  return app.capture(video(), async () => {
    await app.tap('添加视频', place)
    await app.page.getByRole('button', { name: '相机' }).click()
  })
}

export const item = (app: App, name: string) => app.shown.getByRole('group', { name, exact: true })

/** Finds these check items in order, and films each. */
export async function film(app: App, ...names: string[]) {
  for (const name of names) {
    await app.answer('是否合格：', '合格', item(app, name))
    await record(app, item(app, name))
    await expect(item(app, name).locator('video')).toBeVisible({ timeout: 20_000 })
  }
}
