import { readFileSync } from 'node:fs'
import { createRequire } from 'node:module'
import { expect, type App } from './app'

const axeSource = readFileSync(createRequire(import.meta.url).resolve('axe-core/axe.min.js'), 'utf8')

/** Watches an app for what no page may do, while a journey opens one after the other. */
export class Watchful {
  private readonly faults: string[] = []
  private readonly asked = new Set<unknown>()
  private readonly examined = new Set<string>()
  private place = 'the start'

  constructor(private readonly app: App) {
    const { page } = app
    page.on('pageerror', (error) => this.note(error.message))
    page.on('console', (message) => {
      // The browser writes a line of its own for each answer that failed.
      if (message.type() === 'error' && !message.text().startsWith('Failed to load resource'))
        this.note(message.text())
    })
    page.on('request', (request) => request.url().includes('/videoroom/') || this.asked.add(request))
    page.on('requestfailed', (request) => this.asked.delete(request))
    page.on('response', (response) => {
      this.asked.delete(response.request())
      if (response.status() === 404) this.note(`nothing at ${new URL(response.url()).pathname}`)
    })
  }

  private note(fault: string): void {
    this.faults.push(`${this.place}: ${fault}`)
  }

  /** Opens a page, lets it come to rest, answers its dialogs and looks at it. */
  async visit(place: string, open: () => Promise<unknown>): Promise<void> {
    this.place = place
    await open()
    await this.rest()
    for (let count = 0; count < 3 && (await this.app.dialog.isVisible()); count++) {
      await this.app.dialog.getByRole('button').last().dispatchEvent('click')
      await this.app.page.waitForTimeout(400)
      await this.rest()
    }
    for (const fault of await this.app.shown.evaluate(flawsOf)) this.note(fault)
  }

  /** Has the page on top examined for what keeps somebody from using it; once for each route. */
  async examine(): Promise<void> {
    const { page, shown } = this.app
    const route = String(await shown.getAttribute('data-route'))
    if (this.examined.has(route)) return
    if (!this.examined.size) await page.evaluate(axeSource)
    this.examined.add(route)
    const { violations } = await shown.evaluate((main) => {
      const { axe } = window as unknown as { axe: typeof import('axe-core') }
      return axe.run(main, { resultTypes: ['violations'], rules: { 'color-contrast': { enabled: false } } })
    })
    for (const { id, impact, nodes } of violations)
      if (impact === 'critical') this.note(`${id} ${nodes[0].html}`)
  }

  expectNoFaults(): void {
    expect([...new Set(this.faults)]).toEqual([])
  }

  /** Until nothing is on its way, twice in a row: one answer often leads to the next question. */
  private async rest(): Promise<void> {
    const isBusy = async () => {
      await this.app.page.evaluate(
        () => new Promise((drawn) => requestAnimationFrame(() => setTimeout(drawn, 20))),
      )
      return (
        this.asked.size > 0 ||
        (await this.app.page.locator('.mask, main:visible :is(.van-skeleton, .code-awaited)').count()) > 0
      )
    }
    const until = Date.now() + 10_000
    while ((await isBusy()) || (await isBusy())) {
      if (Date.now() > until) return this.note('it waits for ever')
    }
  }
}

/** Runs in the page. */
function flawsOf(page: HTMLElement): string[] {
  const text = page.innerText.replace(page.querySelector('header')?.innerText ?? '', '').trim()
  const pen = document.createElement('canvas').getContext('2d')!
  const cut = [...page.querySelectorAll<HTMLInputElement>('.form-field input[placeholder]')].filter(
    (input) => {
      pen.font = getComputedStyle(input).font
      return (
        input.clientWidth && !input.value && pen.measureText(input.placeholder).width > input.clientWidth + 1
      )
    },
  )
  return [
    ...cut.map(({ placeholder }) => `the prompt ${placeholder} is cut`),
    page.scrollWidth > page.clientWidth && `${page.scrollWidth} px wide`,
    !text && !page.querySelector('video, img, input, textarea') && 'empty',
    /undefined|null|NaN|\[object /.exec(page.innerText)?.[0],
  ].filter((flaw) => typeof flaw === 'string')
}
