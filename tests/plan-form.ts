import { type App, expect } from './app'

/** Puts people on a plan, in the group of this name. */
export async function choosePeople(app: App, group: string, ...chosen: { name: string }[]) {
  const region = app.shown.getByRole('region', { name: group, exact: true })
  await region.getByRole('button', { name: '请选择' }).click()
  for (const { name } of chosen) await app.shown.getByRole('checkbox', { name }).click()
  await app.shown.getByRole('button', { name: '确定' }).click()
  for (const { name } of chosen) await expect(region.getByRole('article', { name })).toBeVisible()
}
