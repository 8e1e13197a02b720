import { spawn } from 'node:child_process'
import { expect } from '@playwright/test'
import { freePort, isInstalled } from './machine'

/** Playwright drives only a WebKit of its own making; Debian's speaks WebDriver, of which one journey needs little. */

export const hasWebKit = isInstalled('WebKitWebDriver', 'xvfb-run')

/** Tries a step again until the page is ready for it. */
const patiently = (step: () => Promise<unknown>) => expect(step).toPass({ intervals: [100], timeout: 30_000 })

/** A window in private mode, which is what the driver opens. */
export class WebKit {
  private constructor(
    private readonly session: string,
    readonly close: () => void,
  ) {}

  static async start(): Promise<WebKit> {
    const port = await freePort()
    const driver = spawn('xvfb-run', ['--auto-servernum', 'WebKitWebDriver', `--port=${port}`], {
      detached: true,
      stdio: 'ignore',
      // Containers allow no sandbox within theirs, and have no graphics card.
      env: {
        ...process.env,
        WEBKIT_DISABLE_SANDBOX_THIS_IS_DANGEROUS: '1',
        WEBKIT_DISABLE_COMPOSITING_MODE: '1',
      },
    })
    const close = () => void process.kill(-driver.pid!)
    try {
      const root = `http://127.0.0.1:${port}`
      await patiently(() => fetch(`${root}/status`))
      const { sessionId } = await command<{ sessionId: string }>(`${root}/session`, { capabilities: {} })
      return new WebKit(`${root}/session/${sessionId}`, close)
    } catch (error) {
      close()
      throw error
    }
  }

  async goto(url: string): Promise<void> {
    await command(`${this.session}/url`, { url })
  }

  /** Runs the body of a function in the page. */
  run<T>(script: string, ...args: unknown[]): Promise<T> {
    return command<T>(`${this.session}/execute/sync`, { script, args })
  }

  /** Waits for the last visible element of this kind that holds this text, and does something with it as `element`. */
  find(selector: string, text = '', script = ''): Promise<void> {
    return patiently(() =>
      this.run(
        `const [selector, text] = arguments
        const visible = (one) => one.getClientRects().length && !one.disabled
        const element = [...document.querySelectorAll(selector)]
          .findLast((one) => visible(one) && (one.textContent + one.ariaLabel).includes(text))
        if (!element || document.querySelector('.mask')) throw new Error(selector + text + ' is not among: ' + document.body.innerText)
        ${script}`,
        selector,
        text,
      ),
    )
  }

  tap(text: string, selector = 'button'): Promise<void> {
    return this.find(selector, text, 'element.click()')
  }

  fill(placeholder: string, text: string): Promise<void> {
    const script = `element.value = ${JSON.stringify(text)}; element.dispatchEvent(new Event('input'))`
    return this.find(`[placeholder="${placeholder}"]`, '', script)
  }

  /** Taps what opens the camera, and hands over this file in its place. */
  async capture(path: string, button: string): Promise<void> {
    await this.run('HTMLInputElement.prototype.click = () => {}')
    await this.tap(button)
    const field = await command<object>(`${this.session}/element`, {
      using: 'css selector',
      value: '[type=file]',
    })
    await command(`${this.session}/element/${Object.values(field)[0]}/value`, { text: path })
  }
}

async function command<T>(url: string, body: object): Promise<T> {
  const response = await fetch(url, { method: 'POST', body: JSON.stringify(body) })
  const { value } = (await response.json()) as { value: T }
  if (!response.ok) throw new Error(JSON.stringify(value))
  return value
}
