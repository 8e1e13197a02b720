import { guides } from '../server/features/route-guides/paths'
import { expect, people, test } from './app'

test('a guide arrives whole and leads to its site, if it has coordinates', async ({ app, context }) => {
  const [guide, , placeless] = guides
  await app.logIn(people.designer, 'pages/apps/home')
  await app.shown.getByText('上站路线详述').click()
  await app.shown.getByRole('button', { name: guide.projectName }).click()
  expect(await app.stored('safeCheckAdd')).toBe(false)
  await expect(app.shown.locator('section p')).toHaveJSProperty('textContent', guide.arriveDesc)
  await expect(app.shown.getByRole('textbox')).toHaveCount(0)

  const opened = context.waitForEvent('page')
  await app.shown.getByText('一键导航').click()
  const map = await opened
  await map.waitForURL(/navigation/)
  expect(Object.fromEntries(new URL(map.url()).searchParams)).toEqual({
    to: `${guide.lng},${guide.lat},${guide.searchKey}`,
    callnative: '1',
  })
  await map.close()

  await app.page.goBack()
  await app.shown.getByRole('button', { name: placeless.projectName }).click()
  await expect(app.shown).toContainText(placeless.arriveDesc)
  await expect(app.shown.getByText('一键导航')).toBeHidden()
})

test('a search keeps its text for later pages, until the list is shown again', async ({ app, platform }) => {
  const asked = () => platform.sent('scene/stationdesc/list').map(({ fields }) => fields)
  const cards = app.shown.locator('.list-card')
  await app.logIn(people.designer, 'pages/apps/stationdesc')
  await app.shown.getByRole('searchbox').fill('云汀')
  await app.shown.getByRole('button', { name: '搜索' }).click()
  await expect(cards.nth(1)).toContainText('云汀')
  await app.shown.getByRole('searchbox').fill('还没有搜索的')
  await cards.last().scrollIntoViewIfNeeded()
  await expect(cards).toHaveCount(12)
  await cards.first().getByRole('button', { name: '查看' }).click()
  await expect(app.shown).toContainText('到站描述：')
  await app.page.goBack()
  // A list that is still scrolled down may go on to its second page.
  await expect
    .poll(() => asked().slice(0, 4))
    .toEqual([
      { current: '1', size: '10' },
      { current: '1', size: '10', projectName: '云汀' },
      { current: '2', size: '10', projectName: '云汀' },
      { current: '1', size: '10' },
    ])
})
