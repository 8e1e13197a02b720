/*
 * Walks a browser through the app's pages and checks that none of them breaks. One set of tests
 * opens tasks by kind and step for each person, another the menu entries for four people, and the
 * last visits the routes while the API gives bad answers. Each test makes its own Watchful, names
 * every visit to it, goes back to a tab between pages, and asks it for faults only at the end.
 * Places in lists are worked out from the workflow of the same platform that serves the app.
 */
import { projects } from '../server/blocks/projects/projects'
import { workflow, type Task } from '../server/machinery/workflow'
import { entry, routes } from '../src/app/routes'
import { expect, people, test, type App } from './app'
import { Watchful } from './watchful'

test.use({ viewport: { width: 320, height: 568 } })
// Five minutes, because a single test here walks through many pages one after another.
test.describe.configure({ timeout: 300_000 })

const store = ({ page }: App, values: Record<string, unknown>) =>
  page.evaluate((all) => {
    // Values are stored as JSON, so the string '1' ends up as "1" with its quotes.
    for (const [key, value] of Object.entries(all)) localStorage.setItem(key, JSON.stringify(value))
  }, values)

/** Closes all pages that stand on a tab. */
async function toTab(app: App, tab: string) {
  // The hash is set again on each try, so a page that navigates by itself after the first change
  // cannot leave the test stranded.
  await expect(async () => {
    await app.page.evaluate((hash) => (location.hash = hash), `#/${tab}`)
    await expect(app.on(tab)).toBeVisible({ timeout: 1000 })
  }).toPass()
}

/** Tasks of one kind at one step look alike. */
const oneOfEach = (tasks: Task[]) => [
  ...new Map(tasks.map((task) => [`${task.process.name} ${task.step}`, task])).entries(),
]

for (const person of Object.values(people)) {
  test(`${person.name} opens the tasks of every kind and step, open and finished`, async ({
    app,
    platform,
  }) => {
    const watchful = new Watchful(app)
    const cards = app.shown.getByRole('article')
    const [open, done] = [workflow(platform).open(person.id), workflow(platform).done(person.id)]
    await app.logIn(person)

    // The Map keeps the last task for a name, so of two tasks that look alike the second is
    // opened.
    for (const [name, task] of oneOfEach(open)) {
      const { project } = task.process
      await toTab(app, 'pages/my/home')
      await store(app, { PROJECT_ID_TEMP: project.id })
      await app.open('pages/task/projecttasklist')
      // The list shows one project, so the place is counted within it: with tasks of projects A,
      // B, A, the third has place 1. This needs the page to keep the workflow's order.
      const place = open.filter(({ process }) => process.project === project).indexOf(task)
      await watchful.visit(name, () => cards.nth(place).getByRole('button').first().click())
      await expect(app.shown.getByText('点击重试'), name).toHaveCount(0)
      await watchful.examine()
    }

    for (const [name, task] of oneOfEach(done)) {
      const { project } = task.process
      await toTab(app, 'pages/my/home')
      await watchful.visit('finished', () => app.open('pages/task/donetasklist'))
      // Searching for the project narrows the list, so that the place counted below fits the
      // cards.
      await watchful.visit('finished', () => app.shown.getByRole('searchbox').fill(project.name))
      const place = done.filter(({ process }) => process.project === project).indexOf(task)
      await watchful.visit(`finished ${name}`, () => cards.nth(place).getByRole('button').first().click())
      await expect(app.shown.getByText('点击重试'), name).toHaveCount(0)
      await watchful.examine()
    }
    watchful.expectNoFaults()
  })
}

for (const person of [people.areaManager, people.safetySpecialist, people.worker, people.supervisor]) {
  test(`${person.name} opens every entry of the menu`, async ({ app }) => {
    const watchful = new Watchful(app)
    const entries = app.shown.locator('.menu-entry')
    await watchful.visit('the menu', () => app.logIn(person, 'pages/apps/home'))
    const names = await entries.locator('.name').allInnerTexts()
    // Without this an empty menu would pass, as the loop would have nothing to open.
    expect(names.length).toBeGreaterThan(10)
    for (const [place, name] of names.entries()) {
      await watchful.visit(name, async () => {
        await entries.nth(place).click()
        // The menu has to be gone first, or the check for the retry text could look at the menu
        // instead of the opened page.
        await expect(app.on('pages/apps/home')).toBeHidden()
      })
      await expect(app.shown.getByText('点击重试'), name).toHaveCount(0)
      if (person === people.safetySpecialist) await watchful.examine()
      await toTab(app, 'pages/apps/home')
    }
    watchful.expectNoFaults()
  })
}

/** What pages read to know their record: with these, each asks for it. */
const ids =
  `businessId taskId processInstanceId PROJECT_ID_TEMP DAILYWORK_ID SUPERVISION_ID DANGER_FILE_TEMP_ID
  dailyWorkId id mainSuperStandId projectId signInId singinId videoOnlineId cameraIndexCode status hideId departacceptId`.split(
    /\s+/,
  )

const badAnswers = {
  fail: { status: 500, json: {} },
  'are null': { json: { code: 200, msg: '', data: null } },
  'are {}': { json: { code: 200, msg: '', data: {} } },
}
const pages = Object.keys(routes).filter((route) => route !== entry)
/**
 * Odd places come first, then even ones: five pages split into 1, 3 and 0, 2, 4.
 */
const halves = [pages.filter((_, index) => index % 2), pages.filter((_, index) => !(index % 2))]

for (const [name, answer] of Object.entries(badAnswers)) {
  for (const [index, half] of halves.entries()) {
    test(`every page stands when all answers ${name} (${index + 1} of 2)`, async ({ app, page }) => {
      await app.logIn(people.areaManager, 'pages/my/home')
      const watchful = new Watchful(app)
      // Set up after the login, which still needs real answers.
      await page.route('**/api/**', (route) => route.fulfill(answer))
      for (const route of half) {
        // Written anew for each route, since an earlier page may have changed or removed a key.
        await store(app, {
          ...Object.fromEntries(ids.map((key) => [key, '1'])),
          projectName: projects[0].name,
        })
        // Some pages leave at once when they lack what they are for.
        await watchful.visit(route, () => page.evaluate((hash) => (location.hash = hash), `#/${route}`))
        await toTab(app, 'pages/my/home')
      }
      watchful.expectNoFaults()
    })
  }
}
