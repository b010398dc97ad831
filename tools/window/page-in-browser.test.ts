/*
 * Tests the page driver in a real browser, on one small page that is served over HTTP and opened
 * at an HTTPS address. The page writes clicks and function keys into its log paragraph, which the
 * tests read back to learn what arrived. The tests share one page and don't reload it, so their
 * order matters: the second expects the log's end as the first left it.
 */
import { once } from 'node:events'
import { createServer } from 'node:http'
import type { AddressInfo } from 'node:net'
import { afterAll, beforeAll, expect, test, vi } from 'vitest'
import { patienceMs } from './eventually.ts'
import { type OpenBrowser, openBrowser } from './open-browser.ts'

/**
 * A click within a table row logs the row's first cell, such as `huda`, and one elsewhere logs the
 * element's id. Both rows have an `Edit` button, so only the row tells them apart.
 */
const PAGE = `<!doctype html><meta charset="utf-8">
  <style>
    select, ::picker(select) { appearance: base-select }
    #cover { position: fixed; inset: 0 }
    .unseen { position: absolute; width: 1px; height: 1px; overflow: hidden; white-space: nowrap }
  </style>
  <label>الاسم <input value="old"></label>
  <label>Role <select><option>Cashier<option>Manager</select></label>
  <div id="panel" hidden><button id="clear">Clear</button></div>
  <button id="send">Send</button>
  <table>
    <tr><th>Name<th>
    <tr><td>sami<td><button>Edit</button>
    <tr><td>huda<td><button>Edit</button>
  </table>
  <button id="save" disabled>Save</button>
  <input type="file" aria-label="Photo">
  <p class="unseen">For screen readers</p>
  <p id="log">done:</p>
  <div id="cover"></div>
  <script>
    const log = text => { document.querySelector('#log').textContent += ' ' + text }
    addEventListener('click', ({ target }) => target.closest('button, #cover') &&
      log(target.closest('tr')?.cells[0].textContent.trim() ?? target.id))
    addEventListener('keydown', ({ key, code, shiftKey }) => code.startsWith('F') && log((shiftKey ? 'shift ' : '') + key))
  </script>`

const server = createServer((_, response) => response.setHeader('Content-Type', 'text/html').end(PAGE))
let browser: OpenBrowser

beforeAll(async () => {
  // Port 0 lets the system choose a free port, which is known once the server listens.
  await once(server.listen(0, '127.0.0.1'), 'listening')
  browser = await openBrowser('https://page.example/', (server.address() as AddressInfo).port)
})
afterAll(async () => {
  await browser.close()
  server.close()
})

test('each action waits until its element is enabled and uncovered', async () => {
  const { page } = browser
  // A press that came too early would hit the cover and log `cover`, which would break the
  // unbroken run of words expected below.
  await page.evaluate(
    'setTimeout(() => cover.remove(), 200), setTimeout(() => { save.disabled = false }, 500)',
  )
  await page.within('row', 'huda').click('button', 'Edit')
  await page.click('button', 'Save')
  await page.press('F4', 'Shift+F2')
  await page.see('done: huda save F4 shift F2')

  await page.type('textbox', 'الاسم', 'سامي')
  await page.choose('combobox', 'Role', 'Manager')
  await page.gone('old')
  await page.upload('Photo', import.meta.filename)
  // A file input's `value` holds a made-up path, so the name is read from its file.
  const values = `Array.from(document.querySelectorAll('input, select'), field => field.files?.[0].name ?? field.value)`
  expect(await page.evaluate(values)).toEqual(['سامي', 'Manager', 'page-in-browser.test.ts'])
})

test('a click never hits what a loaded panel has moved under the mouse', async () => {
  const { page } = browser
  // On the first pointer move the panel opens above Send and pushes it down by a button's height.
  // A press on Clear would log `clear` between `shift F2` and `send`.
  await page.evaluate(`panel.style.height = send.offsetHeight + 'px',
    addEventListener('pointermove', () => { panel.hidden = false }, { once: true })`)
  await page.click('button', 'Send')
  await page.press('F5')
  await page.see('shift F2 send F5')
})

test('an action that times out fails with the reason', async () => {
  // Only `Date` is faked, so real timers and the browser's connection go on working.
  vi.useFakeTimers({ toFake: ['Date'] })
  const { page } = browser
  // These start before the clock jumps and are awaited after it. `Clear` is in the expected list
  // because the previous test has opened its panel.
  const failures = Promise.all([
    expect(page.click('button', 'Edit')).rejects.toThrow('There are 2'),
    expect(page.click('button', 'Pay')).rejects.toThrow('no button "Pay" among: "Clear", "Send", "Edit"'),
    expect(page.within('row', 'omar').see('Edit')).rejects.toThrow(
      'no row with "omar" among: "Name", "sami Edit", "huda Edit"',
    ),
    expect(page.see('For screen readers')).rejects.toThrow(/but:\n.*سامي/),
    expect(page.gone('sami')).rejects.toThrow('still to be seen'),
  ])
  vi.setSystemTime(Date.now() + patienceMs + 1) // jump past the timeout
  await failures
  vi.useRealTimers()
})
