/*
 * Puts small builds into one shared folder and asks `serveFresh` for their files, first through a
 * real window and then by direct calls. Each test sets `whenLoaded`, the build that runs when the
 * page is asked for. The builds carry their version in file names and content, so an answer tells
 * which build it came from.
 */
import { mkdirSync, writeFileSync } from 'node:fs'
import { join } from 'node:path'
import { setTimeout as delay } from 'node:timers/promises'
import { afterAll, beforeEach, expect, test } from 'vitest'
import { createTestHost, windowOptions } from '#host/test-window.ts'
import { temporaryFolder } from '#main/testing/temporary-folder.ts'
import { putScreensInPlace } from './put-in-place.ts'
import { serveFresh } from './serve-fresh.ts'

const dist = temporaryFolder()
let whenLoaded: () => Promise<void>
/**
 * The arrow function looks `whenLoaded` up at each load, so a test can exchange the build after
 * `serve` was made.
 */
const serve = serveFresh(dist, () => whenLoaded())

/** A page with a script that loads another one later, each named after its content. */
async function build(version: string): Promise<void> {
  const built = temporaryFolder()
  mkdirSync(join(built, 'assets'))
  const write = (file: string, content: string) => writeFileSync(join(built, file), content)
  write('index.html', `<script type="module" src="./assets/main-${version}.js"></script>`)
  write(`assets/main-${version}.js`, `globalThis.openLater = () => import('./later-${version}.js')`)
  write(`assets/main-${version}.js.map`, `{"sources":["${version}"]}`)
  write(`assets/later-${version}.js`, `export const version = '${version}'`)
  putScreensInPlace(built, dist)
}

beforeEach(() => {
  whenLoaded = async () => {}
})

test('an open window keeps the files that it began with, and has the new ones once it has reloaded', async () => {
  const { host, remove } = createTestHost()
  afterAll(remove)
  await build('first')
  const window = await host.openWindow(windowOptions({ serve, canReload: true }))
  await window.loaded
  // Right after a reload the window may show the notice, which has no `openLater`. That counts as
  // an answer to poll past, not as a failure.
  const openLater = () =>
    window.evaluate('openLater().then(({ version }) => version)').catch(() => 'none yet')

  await build('second') // by another process
  // The window imports this script for the first time here, after the second build has replaced
  // it.
  expect(await openLater()).toBe('first')

  whenLoaded = async () => {
    await delay(500) // long enough for the notice
    await build('third')
  }
  // `dispatchEvent` returns false if a listener cancels the key, and the expression would then
  // give false. Undefined means that F5 was left alone and the reload began.
  const key = `new KeyboardEvent('keydown', { key: 'F5', cancelable: true })`
  expect(await window.evaluate(`dispatchEvent(${key}) && location.reload()`)).toBeUndefined()
  await expect.poll(() => openLater().catch(String)).toBe('third')
  await window.close()
})

test('a reload says that it builds, and shows what failed in place of the old screen', async () => {
  const shown = async () => String((await serve('/'))?.body)
  const { promise, reject } = Promise.withResolvers<void>()
  whenLoaded = () => promise
  expect(await shown()).toContain('Building the screens')
  // This second request starts no build of its own: it waits for the one under way, without the
  // time limit that brought the notice.
  const next = shown()
  reject(new Error('\u001b[31mUnexpected token\u001b[0m <div'))
  expect(await next).toContain('<pre>Unexpected token &lt;div</pre>')

  // The failed answer ended that build, so the next request starts a new one.
  whenLoaded = () => build('mended')
  expect(await shown()).toContain('main-mended.js')
})

test("a script brings its source map along, because the browser's tools can't fetch one", async () => {
  await build('mapped')
  // Splitting takes `base64,` away, which is why the script's part ends in `json;`.
  const [script, map] = String((await serve('/assets/main-mapped.js'))?.body).split('base64,')
  expect(script).toMatch(/^globalThis.openLater = .*\n\/\/# sourceMappingURL=data:application\/json;$/s)
  expect(JSON.parse(atob(map ?? ''))).toEqual({ sources: ['mapped'] })
})
