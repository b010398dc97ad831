/*
 * Runs a real headless browser with one shared window and checks its size limits, the closing of
 * extra windows, the refusal of a reload and the report of a crash. The set-up opens the window,
 * then attaches a second protocol session to the same page. Tests act through the browser's
 * protocol, that session or a script in the page, and mostly read the outcome through the window.
 * They share one page and run in order, so each has to leave it usable for the next; the crash
 * comes last and loads the page anew.
 */
import { mkdtempSync, rmSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { afterAll, beforeAll, expect, test, vi } from 'vitest'
import { browserArguments } from './browser-arguments.ts'
import { type Browser, startBrowser } from './browser-process.ts'
import { showPage } from './browser-window.ts'
import type { HostWindow } from './desktop-host.ts'
import { findBrowser } from './find-browser.ts'
import { findFirstWindow } from './first-window.ts'
import { fitToScreen } from './fit-to-screen.ts'
import type { ProtocolSession } from './protocol-client.ts'
import { address, windowOptions } from './test-window.ts'
import { type BlankWindow, listWindows } from './window-list.ts'

const profile = mkdtempSync(join(tmpdir(), 'kolven-limits-'))
const options = windowOptions({ minimumWidth: 900, minimumHeight: 600 })
let browser: Browser
let blank: BlankWindow
let window: HostWindow
/** A second session on the same page, to act as the user or an attached tool would. */
let outside: ProtocolSession
let targetId: string

beforeAll(async () => {
  browser = await startBrowser(
    findBrowser() as string,
    profile,
    browserArguments(options, { headless: true }),
  )
  // The same options serve as the frame here and as the request to open() below, so the list finds
  // the blank page as started and neither resizes nor restyles it.
  const first = { frame: options, targetId: await findFirstWindow(browser, options, async () => {}) }
  // The first open() takes the window that the browser was started for and never calls this; a
  // second one would fail with it.
  const windows = listWindows(browser, first, () => Promise.reject(new Error('One window only')))
  blank = await windows.open(options)
  window = await showPage(blank, options)
  await window.loaded
  targetId = (await pages())[0] as string
  const { sessionId } = await browser.protocol.send('Target.attachToTarget', { targetId, flatten: true })
  outside = browser.protocol.session(sessionId)
})
afterAll(async () => {
  await window.close()
  // The retries cover files that the ending browser still holds or writes, which make a removal
  // fail for a moment.
  rmSync(profile, { recursive: true, force: true, maxRetries: 5 })
})

async function pages(): Promise<string[]> {
  const { targetInfos } = await browser.protocol.send('Target.getTargets')
  return targetInfos.filter(({ type }) => type === 'page').map(target => target.targetId)
}

test('a window that is made too small grows back to its minimum', async () => {
  const { windowId } = await browser.protocol.send('Browser.getWindowForTarget', { targetId })
  // The width of 950 is above the minimum of 900 and must stay, while the height of 300 is below
  // 600 and must grow.
  await browser.protocol.send('Browser.setWindowBounds', { windowId, bounds: { width: 950, height: 300 } })
  // the small height is corrected too fast to observe; the width proves that the resize happened
  await expect.poll(() => window.evaluate('[outerWidth, outerHeight]')).toEqual([950, 600])
})

test('a window that is bigger than the screen is made to fit', async () => {
  const { windowId } = await browser.protocol.send('Browser.getWindowForTarget', { targetId })
  await browser.protocol.send('Browser.setWindowBounds', { windowId, bounds: { width: 2000, height: 1200 } })
  // Wait until the large size has taken effect, or the fitting could run on the old size and the
  // last check would prove nothing.
  await expect.poll(() => window.evaluate('[outerWidth, outerHeight]')).toEqual([2000, 1200])
  await fitToScreen(blank)
  // without a display the screen may be 800 by 600: then the width grows back to its minimum
  const fitting = await window.evaluate(
    '[Math.max(900, screen.availWidth), Math.max(600, screen.availHeight)]',
  )
  await expect.poll(() => window.evaluate('[outerWidth, outerHeight]')).toEqual(fitting)
})

test('an extra window that gets past the page guards is closed', async () => {
  const opened = vi.fn()
  browser.protocol.on('Target.targetCreated', ({ targetInfo }) => targetInfo.type === 'page' && opened())
  // A submit() from a script fires no submit event, so a listener for that event can't stop this
  // window from opening.
  await window.evaluate(`{
    const form = document.body.appendChild(document.createElement('form'))
    form.target = '_blank'
    form.submit()
  }`)
  // Without this wait the next check could pass too early, because the list also holds just our
  // page before the extra window appears.
  await expect.poll(() => opened).toHaveBeenCalled()
  await expect.poll(pages).toEqual([targetId])
})

test('a reload is refused while a date picker is open, whose keys bypass the page', async () => {
  const asked = vi.fn()
  // A session receives the events of the Page domain only after enabling it.
  await outside.send('Page.enable')
  outside.on('Page.javascriptDialogOpening', asked)
  await window.evaluate(`{
    const day = document.body.appendChild(Object.assign(document.createElement('input'), { type: 'date' }))
    day.showPicker()
    location.reload()
  }`)
  await expect.poll(() => asked).toHaveBeenCalled()
  // The field exists only in the running document, so finding it still there proves that no reload
  // took place.
  expect(await window.evaluate(`document.querySelectorAll('input').length`)).toBe(1)
  await window.evaluate(`document.querySelector('input').remove()`)
})

test('a crash of the page is reported, and a page that is loaded again works', async () => {
  const crashed = vi.fn()
  window.onCrashed(crashed)
  // Sent without waiting for an answer, since the page crashes on the way and may never give one.
  outside.tell('Page.navigate', { url: 'chrome://crash' })
  await expect.poll(() => crashed).toHaveBeenCalledWith('page', expect.any(String), expect.any(Number))
  await outside.send('Page.navigate', { url: address })
  // Polled because the page may not be ready yet when the navigation is answered; a failed attempt
  // is simply repeated.
  await expect.poll(() => window.evaluate('desktopApi.test.ask(7)')).toBe(7)
})
