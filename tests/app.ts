import { test as base, expect, type Locator, type Page, type Route } from '@playwright/test'
import startSqlite from 'sql.js'
import { demoPassword, people } from '../server/blocks/persons/people'
import { createPlatform } from '../server'
import { type Platform } from '../server/machinery/platform'
import { serveApp } from '../server/machinery/serve'
import { photo } from './files'
import { plugInPhone, type PhoneState } from './phone'

/** What a journey works with: a platform of its own, and the app that talks to it. */
interface Fixtures {
  platform: Platform
  /** Where the app and its platform stand. */
  url: string
  app: App
  /** The app on somebody else's phone. */
  other: App
}

export const test = base.extend<Fixtures>({
  platform: async ({}, use) => {
    await use(await createPlatform())
  },
  url: async ({ platform }, use) => {
    const { url, close } = await serveApp(platform, { port: 0 })
    await use(url)
    await close()
  },
  context: async ({ context, geolocation }, use) => {
    await context.addInitScript(plugInPhone, geolocation)
    await use(context)
  },
  app: async ({ page, url }, use) => {
    const leaptOver = await pagesLeaptOver(page)
    await use(new App(page, url))
    expect(leaptOver).toEqual([])
  },
  other: async ({ browser, geolocation, url }, use) => {
    const context = await browser.newContext()
    await context.addInitScript(plugInPhone, geolocation)
    await use(new App(await context.newPage(), url))
    await context.close()
  },
})

export { demoPassword, expect, people }

/**
 * The pages that the back key of a real phone would leap over, as Chromium tells its developers: those on top of which
 * the app has put another one by itself. A journey's own back key never leaps. The entry at which the app started is
 * below the login, where the back key leaves the app anyway.
 */
async function pagesLeaptOver(page: Page): Promise<string[]> {
  const leaptOver: string[] = []
  let start: string[] = []
  const browser = await page.context().newCDPSession(page)
  browser.on('Page.frameNavigated', ({ frame: { url, urlFragment = '' } }) => {
    // The app takes a login that it is handed out of the address.
    start = [url, url + urlFragment]
  })
  browser.on('Audits.issueAdded', ({ issue: { details } }) => {
    const { errorType, request } = details.genericIssueDetails ?? {}
    if (errorType === 'NavigationEntryMarkedSkippable' && !start.includes(request!.url))
      leaptOver.push(request!.url)
  })
  await browser.send('Page.enable')
  await browser.send('Audits.enable')
  return leaptOver
}

type Account = { account: string }
type FilePayload = { name: string; mimeType: string; buffer: Buffer }

/** The app in one browser page, as its user sees it. */
export class App {
  /** Presses the phone's back key, whatever has come to stand there in this moment. */
  readonly pressBack: Page['goBack']

  constructor(
    readonly page: Page,
    private readonly url: string,
  ) {
    this.pressBack = page.goBack.bind(page)
    // Any other press is that of somebody who has looked: a sooner one is held.
    page.goBack = async (options) => {
      await page.waitForTimeout(1100)
      return this.pressBack(options)
    }
  }

  /** What happens to the phone: it moves, sleeps, finds nothing, or its user refuses the position. */
  async phone(news: Partial<PhoneState>): Promise<void> {
    await this.page.evaluate((state) => window.phone.become(state), news)
  }

  /** Stops the clock that the test has installed at its start: time passes by `page.clock.runFor` only. */
  async stopClock(): Promise<void> {
    const present = await this.page.evaluate(() => Date.now())
    await this.page.clock.pauseAt(present + 60_000)
    // What was held for a moment is free again.
    await this.page.clock.runFor(2000)
  }

  /** Starts the app anew; options stand in the address, such as `?platform=android`. */
  async start(options = '', route = ''): Promise<void> {
    await this.page.goto('about:blank')
    await this.page.goto(`${this.url}/${options}${route && `#/${route}`}`)
    await expect(this.shown.getByRole('heading', { name: '登录' })).toBeVisible()
  }

  /** A second of the page's own: by its end what was entered has been kept, however slow the phone. */
  async waitASecond(): Promise<void> {
    await this.page.evaluate(() => new Promise((resolve) => setTimeout(resolve, 1000)))
  }

  /** The phone ends the app a second after the last entry; the user starts it again, and this page opens. */
  async comeBack(person: Account, route = '', options = ''): Promise<void> {
    await this.waitASecond()
    await this.logIn(person, route, options)
  }

  /** The same with the address that the tab has, as after a reload or when a tab is restored: the inbox opens. */
  async restart(person: Account = people.areaManager): Promise<void> {
    await this.waitASecond()
    await this.page.reload()
    await this.enter(person)
    await expect(this.on('pages/task/home')).toBeVisible()
  }

  /** Starts the app and logs in; with a route, that page opens after the login. */
  async logIn(person: Account = people.areaManager, route = '', options = ''): Promise<void> {
    await this.start(options, route)
    await this.enter(person)
    await expect(
      this.page.locator(`main[data-route="${route.split('?')[0] || 'pages/task/home'}"]`),
    ).toBeVisible()
  }

  /** Fills in the login page and taps "登录". */
  async enter(person: Account = people.areaManager, password = demoPassword): Promise<void> {
    await this.shown.getByPlaceholder('请输入用户').fill(person.account)
    await this.shown.getByPlaceholder('请输入密码').fill(password)
    await this.shown.getByRole('button', { name: '登录', exact: true }).click()
  }

  /** Starts the app anew and logs its last user in without a connection. */
  async startOffline(): Promise<void> {
    await this.start()
    await expect(this.shown.getByPlaceholder('请输入密码')).not.toHaveValue('')
    await this.shown.getByRole('button', { name: '离线登录' }).click()
  }

  /** Opens a page on top of the present one by its address. */
  async open(route: string): Promise<void> {
    await this.page.evaluate((hash) => {
      location.hash = hash
    }, `#/${route}`)
    await expect(this.on(route.split('?')[0])).toBeVisible()
  }

  /** The page on top. */
  get shown(): Locator {
    return this.page.locator('main:visible')
  }

  on(route: string): Locator {
    return this.page.locator(`main[data-route="${route}"]:visible`)
  }

  /** The list or the wheels that a field has opened. */
  get picker(): Locator {
    return this.page.locator(':is(.pick-sheet, .van-picker):visible')
  }

  /** Picks from the list or the wheels that a field opens; a text stands for one wheel each. */
  async pick(field: string | Locator, ...texts: string[]): Promise<void> {
    await (typeof field === 'string' ? this.shown.getByLabel(field, { exact: true }) : field).click()
    const columns = this.picker.locator('.options, .van-picker-column')
    for (const [place, text] of texts.entries()) {
      await columns.nth(place).getByText(text, { exact: true }).click()
    }
    await this.tap('确认', this.picker)
    await expect(this.picker).toBeHidden()
  }

  /** Taps the button with exactly this text. */
  async tap(name: string, within = this.shown): Promise<void> {
    await within.getByRole('button', { name, exact: true }).click()
  }

  /**
   * Taps one spot again and again, as a second tap may meet whatever comes to stand there. The page itself counts the
   * moment: in it, taps have to be held.
   */
  async tapHastily(target: Locator): Promise<void> {
    await target.click({ trial: true })
    await target.evaluate(async (element) => {
      const { x, y, width, height } = element.getBoundingClientRect()
      const end = performance.now() + 300
      while (performance.now() < end) {
        const met = document.elementFromPoint(x + width / 2, y + height / 2)
        met?.dispatchEvent(new MouseEvent('click', { bubbles: true, cancelable: true }))
        await new Promise((resolve) => setTimeout(resolve, 20))
      }
    })
  }

  /** Answers a question whose few answers stand side by side. */
  async answer(question: string, text: string, within = this.shown): Promise<void> {
    const answers = within.getByRole('radiogroup', { name: question })
    await answers.getByRole('radio', { name: text, exact: true }).click()
  }

  /** Waits for the dialog with this text, and taps one of its buttons. */
  async confirm(text: string, button = '确定'): Promise<void> {
    const dialog = this.dialog.filter({ hasText: text })
    await this.tap(button, dialog)
    await expect(dialog).toBeHidden()
  }

  /** Chooses the one participant of a meeting, from the tab of this party. */
  async chooseParticipant(party: string, name: string): Promise<void> {
    await this.tap('选择参会人员')
    await this.shown.getByRole('tab', { name: party }).click()
    await this.shown.getByText(name).click()
    await this.shown.getByRole('button', { name: '确定' }).click()
    await expect(this.shown.getByPlaceholder('请选择参会人员')).toHaveValue(name)
  }

  /** Chooses a project on the page that the field of this name opens. */
  async chooseProject({ projectCode }: { projectCode: string }, field = '项目名称'): Promise<void> {
    await this.shown.getByLabel(field, { exact: true }).click()
    await this.shown.getByRole('searchbox').fill(projectCode)
    await this.tap('搜索')
    await expect(this.shown.getByRole('button', { name: '选择', exact: true })).toHaveCount(1)
    await this.tap('选择')
  }

  /** The first card of a list that shows all these texts. */
  card(...texts: string[]): Locator {
    return texts
      .reduce((cards, hasText) => cards.filter({ hasText }), this.shown.getByRole('article'))
      .first()
  }

  /** Taps a button, and is told why it does nothing. */
  async refused(button: string, toast: string): Promise<void> {
    await this.tap(button)
    await expect(this.toast(toast)).toBeVisible()
  }

  /** Enters the room from this card, and gives an opinion over the video. */
  async giveOpinion(card: Locator, button: '同意' | '不同意', opener = '查看'): Promise<void> {
    await card.click()
    await this.tap(opener)
    await this.shown.getByPlaceholder('请输入意见').fill(`我${button}`)
    await this.tap(button)
    await expect(card).toBeVisible()
  }

  /** Adds a photo with the camera to the group of this name. */
  async photograph(label: string, within = this.shown): Promise<void> {
    const group = within.getByRole('region', { name: label, exact: true })
    const photos = group.getByRole('button', { name: /^照片\d/ })
    await this.tap('添加照片', group)
    const before = await photos.count()
    await this.capture(photo(), () => this.tap('相机', this.page.locator('.van-action-sheet').last()))
    await expect(photos).toHaveCount(before + 1)
  }

  /** Logs in and opens this user's first task of a kind in a project. */
  async openTask(person: Account, project: { name: string }, kind: string | RegExp): Promise<void> {
    await this.logIn(person)
    await this.openProject(project)
    await this.shown.locator('.list-card', { hasText: kind }).first().getByRole('button').first().click()
  }

  /** Opens the tasks of a project from the to-do tab. */
  async openProject({ name }: { name: string }): Promise<void> {
    await this.shown.getByPlaceholder('请输入项目名称搜索').fill(name)
    await this.shown.getByRole('button', { name }).click()
    await expect(this.on('pages/task/projecttasklist')).toBeVisible()
  }

  /** The card of a task in a list, by the name of its kind. */
  taskCard(kind: string): Locator {
    return this.shown.locator('.list-card', { hasText: kind })
  }

  /** Pulls the list of the page on top down, as a finger does. */
  async pullDown(): Promise<void> {
    await this.shown.evaluate((page) => (page.scrollTop = 0))
    await this.shown.locator('.van-pull-refresh').evaluate((list) => {
      const touch = (type: string, clientY: number) => {
        const touches = [new Touch({ identifier: 1, target: list, clientX: 200, clientY })]
        list.firstElementChild?.dispatchEvent(
          new TouchEvent(type, { touches, bubbles: true, cancelable: true }),
        )
      }
      touch('touchstart', 300)
      for (const y of [320, 380, 460]) touch('touchmove', y)
      touch('touchend', 460)
    })
  }

  /** Taps what opens the camera or the album, and hands over this file in their place. */
  async capture(file: FilePayload, tap: () => Promise<void>): Promise<void> {
    const chooser = this.page.waitForEvent('filechooser')
    await tap()
    await (await chooser).setFiles(file)
  }

  /** One of the four tabs at the bottom, with its badge. */
  tab(text: string): Locator {
    return this.page.getByRole('tab', { name: text })
  }

  /** Lets the next request to this path get lost on its way. */
  async lose(path: string): Promise<void> {
    await this.page.route(`**/${path}*`, (route) => route.abort(), { times: 1 })
  }

  /** Lets the platform do what the next request to this path asks, and its answer get lost on the way back. */
  async loseAnswer(path: string): Promise<void> {
    const lose = async (route: Route) => {
      await route.fetch()
      await route.abort()
    }
    await this.page.route(`**/${path}*`, lose, { times: 1 })
  }

  /** The toast with this text. */
  toast(text: string | RegExp): Locator {
    return this.page.locator('.toast', { hasText: text })
  }

  /** The waiting mask, which nothing can be tapped through. */
  get mask(): Locator {
    return this.page.locator('.mask')
  }

  get dialog(): Locator {
    return this.page.locator('.van-dialog:visible')
  }

  /** What the app keeps in storage under a key. */
  stored(key: string): Promise<unknown> {
    return this.page.evaluate((name) => JSON.parse(localStorage.getItem(name) ?? 'null') as unknown, key)
  }

  /** The latitudes that stand on the phone beside its photos and videos, empty where nobody knows the place. */
  async latitudes(): Promise<unknown[]> {
    const file = await this.page.evaluate(async () => {
      const result = <T>(request: IDBRequest<T>) =>
        new Promise<T>((resolve) => (request.onsuccess = () => resolve(request.result)))
      const kept = (await result(indexedDB.open('database'))).transaction('database').objectStore('database')
      return [...((await result(kept.get('app.db'))) as Uint8Array)]
    })
    const { Database } = await startSqlite()
    return new Database(Uint8Array.from(file)).exec('SELECT latitude FROM tb_media')[0].values.flat()
  }
}
