import { mkdirSync, writeFileSync } from 'node:fs'
import { dirname } from 'node:path'
import { type AttachedPage, attachToPage } from './attached-page.ts'
import { Frame } from './frame.ts'
import { heldBytes } from './held-memory.ts'
import type { Point } from './in-page.ts'
import { hold, scanInArabic, strike, typeByHand } from './keys.ts'
import { Part } from './part.ts'

/** A page in a real browser, driven by mouse and keyboard input. */
export class Page extends Part {
  readonly #browser: AttachedPage

  constructor(browser: AttachedPage) {
    super(browser, async () => {
      const { result } = await browser.send<{ result: { objectId: string } }>('Runtime.evaluate', {
        expression: 'document.documentElement',
      })
      return result.objectId
    })
    this.#browser = browser
  }

  frame(title: string): Frame {
    return new Frame(this.#browser, title)
  }

  /** Sends keys to the focused element at scanner speed: `F4`, `Shift+Tab` or single characters. */
  press(...keys: string[]): Promise<void> {
    return strike(this.#browser, keys)
  }

  /** Sends keys to the focused element as a person does, so that they are no scan. */
  typeByHand(...keys: string[]): Promise<void> {
    return typeByHand(this.#browser, keys)
  }

  /** Taps the screen with a finger. */
  async tapAt(point: Point): Promise<void> {
    await this.#browser.send('Input.dispatchTouchEvent', { type: 'touchStart', touchPoints: [point] })
    await this.#browser.send('Input.dispatchTouchEvent', { type: 'touchEnd', touchPoints: [] })
  }

  /** Holds a key down, so that it repeats once `until` has happened. */
  hold(key: string, until: () => Promise<void>): Promise<void> {
    return hold(this.#browser, key, until)
  }

  /** Scans a code while the keyboard layout is Arabic. */
  scanInArabic(code: string): Promise<void> {
    return scanInArabic(this.#browser, code)
  }

  /** Runs a script in the page and returns its value as plain data. */
  evaluate<Value>(script: string): Promise<Value> {
    return this.#browser.evaluate(script)
  }

  heldBytes(): Promise<number> {
    return heldBytes(this.#browser)
  }

  async reload(): Promise<void> {
    const loaded = new Promise(resolve => this.#browser.on('Page.loadEventFired', resolve))
    await this.#browser.send('Page.reload')
    await loaded
  }

  /** Loads the page anew as on a machine of this region, such as `en-US`. */
  async moveTo(region: string): Promise<void> {
    await this.#browser.send('Emulation.setLocaleOverride', { locale: region })
    await this.reload()
  }

  async resize(width: number, height: number): Promise<void> {
    const size = { width, height, deviceScaleFactor: 1, mobile: false }
    await this.#browser.send('Emulation.setDeviceMetricsOverride', size)
  }

  async screenshot(file: string): Promise<void> {
    const { data } = await this.#browser.send<{ data: string }>('Page.captureScreenshot')
    mkdirSync(dirname(file), { recursive: true })
    writeFileSync(file, data, 'base64')
  }
}

/** Attaches to the page of a running browser, with animations off. */
export async function openPage(port: number, address: string): Promise<Page> {
  const browser = await attachToPage(port, address)
  const features = [{ name: 'prefers-reduced-motion', value: 'reduce' }]
  await Promise.all([browser.send('Page.enable'), browser.send('Emulation.setEmulatedMedia', { features })])
  return new Page(browser)
}
