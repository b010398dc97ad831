import { mkdtempSync, rmSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { afterAll, beforeAll, expect, test, vi } from 'vitest'
import { browserArguments } from './browser-arguments.ts'
import { type Browser, startBrowser } from './browser-process.ts'
import { showPage } from './browser-window.ts'
import type { HostWindow } from './desktop-host.ts'
import { findBrowser } from './find-browser.ts'
import type { ProtocolSession } from './protocol-client.ts'
import { address, windowOptions } from './test-window.ts'

const profile = mkdtempSync(join(tmpdir(), 'kolven-limits-'))
const options = windowOptions({ minimumWidth: 900, minimumHeight: 600 })
let browser: Browser
let window: HostWindow
/** What another program that is attached to the same page can do, or the user himself. */
let outside: ProtocolSession
let targetId: string

beforeAll(async () => {
  browser = await startBrowser(
    findBrowser() as string,
    profile,
    browserArguments(options, { headless: true }),
  )
  window = await showPage(browser, options)
  await window.loaded
  targetId = (await pages())[0] as string
  const { sessionId } = await browser.protocol.send('Target.attachToTarget', { targetId, flatten: true })
  outside = browser.protocol.session(sessionId)
})
afterAll(async () => {
  await window.close()
  rmSync(profile, { recursive: true, force: true, maxRetries: 5 })
})

async function pages(): Promise<string[]> {
  const { targetInfos } = await browser.protocol.send('Target.getTargets')
  return targetInfos.filter(({ type }) => type === 'page').map(target => target.targetId)
}

test('a window that is made too small grows back to its minimum', async () => {
  const { windowId } = await browser.protocol.send('Browser.getWindowForTarget', { targetId })
  const size = () => window.evaluate('[outerWidth, outerHeight]')
  await browser.protocol.send('Browser.setWindowBounds', { windowId, bounds: { width: 950, height: 300 } })
  await vi.waitFor(async () => expect(await size()).toEqual([950, 300]))
  await vi.waitFor(async () => expect(await size()).toEqual([950, 600]), { timeout: 3000 })
})

test('a window that opens in spite of everything is closed again', async () => {
  const opened = vi.fn()
  browser.protocol.on('Target.targetCreated', opened)
  await window.evaluate(`{
    const form = document.body.appendChild(document.createElement('form'))
    form.target = '_blank'
    form.submit()
  }`)
  await vi.waitFor(() => expect(opened).toHaveBeenCalled())
  await vi.waitFor(async () => expect(await pages()).toEqual([targetId]))
})

test('a crash of the page is reported, and a page that is loaded again works', async () => {
  const crashed = vi.fn()
  window.onCrashed(crashed)
  outside.tell('Page.navigate', { url: 'chrome://crash' })
  await vi.waitFor(() => expect(crashed).toHaveBeenCalledWith('page', expect.any(String), expect.any(Number)))
  await outside.send('Page.navigate', { url: address })
  await vi.waitFor(async () => expect(await window.evaluate('desktopApi.test.ask(7)')).toBe(7))
})
