/*
 * Runs `findFirstWindow` against a real headless browser that shows a welcome page where the
 * expected window should be. One test lets the search ask for the window again and checks that
 * other pages disappear; the others let it fail. Each browser gets its own profile inside one
 * shared folder, which is removed at the end.
 */
import { mkdtempSync, rmSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { afterAll, expect, onTestFinished, test } from 'vitest'
import { blankPageAddress } from './blank-page.ts'
import { browserArguments } from './browser-arguments.ts'
import { startBrowser } from './browser-process.ts'
import { findBrowser } from './find-browser.ts'
import { findFirstWindow } from './first-window.ts'
import { windowOptions } from './test-window.ts'
import { listWindows } from './window-list.ts'

const frame = windowOptions()
const folder = mkdtempSync(join(tmpdir(), 'kolven-first-'))
afterAll(() => rmSync(folder, { recursive: true, force: true, maxRetries: 5 }))

/** A browser that shows a page of its own in place of the window that it was started for. */
async function startWithWelcome() {
  // Without its `--app=` argument, the browser doesn't open the expected window by itself.
  const args = browserArguments(frame, { headless: true }).filter(argument => !argument.startsWith('--app='))
  const profile = mkdtempSync(join(folder, 'profile-'))
  const browser = await startBrowser(findBrowser() as string, profile, [...args, 'data:text/html,Welcome'])
  onTestFinished(() => browser.close())
  const open = (url: string) => browser.protocol.send('Target.createTarget', { url, newWindow: true })
  const shown = async () => {
    const { targetInfos } = await browser.protocol.send('Target.getTargets')
    return targetInfos.filter(({ type }) => type === 'page').map(({ url }) => url)
  }
  return { browser, open, shown }
}

test('a browser that shows a welcome first is asked again for the window, which then is the only one', async () => {
  const { browser, open, shown } = await startWithWelcome()
  const ask = async () => void (await open(blankPageAddress(frame)))
  // The first round only looks. After 100 ms the second sees the welcome page and calls `ask`, and
  // the new window's address ends the search.
  const targetId = await findFirstWindow(browser, frame, ask, { firstMs: 100, lastMs: 60_000 })
  // The opener rejects, so `windows.open` passes only if it hands out the window already found.
  const windows = listWindows(browser, { frame, targetId }, () =>
    Promise.reject(new Error('One window only')),
  )
  expect((await windows.open(frame)).targetId).toBe(targetId)
  await expect.poll(shown).toEqual([blankPageAddress(frame)])

  // A page that turns up later must go too, not just the welcome.
  await open('data:text/html,Sign in')
  await expect.poll(shown).toEqual([blankPageAddress(frame)])
})

test.each([
  ['stays at its sign-in', async () => {}],
  ['is closed there', async (close: () => Promise<void>) => close()],
])('a browser that %s ends the start with its reason', async (_, act) => {
  const { browser } = await startWithWelcome()
  // Here `ask` opens nothing, so the search gives up after pauses of 100, 200 and 400 ms.
  const found = findFirstWindow(browser, frame, async () => {}, { firstMs: 100, lastMs: 400 })
  // The first case ignores `close` and waits for the pauses to run out; the second ends the
  // browser during the search.
  void act(browser.close)
  await expect(found).rejects.toMatchObject({ name: 'BrowserUnreachable', obstacle: 'occupied' })
})
