/*
 * Checks which keyboard, mouse, wheel and drag events the window leaves to the browser and which
 * it blocks. One application and one page serve the tests in this order, and typed text stays in
 * the fields until a later test replaces it. reachesBrowser sends a made-up event to the first
 * input and answers what dispatchEvent returns, which is false once a cancelable event has been
 * prevented. Propagation stops at that field, so a handler that waited for the event to bubble up
 * to the window would miss it.
 */
import { join } from 'node:path'
import { afterAll, beforeAll, expect, test } from 'vitest'
import { temporaryFolder } from '#main/testing/temporary-folder.ts'
import { root } from '../root.ts'
import { type RunningApplication, startApplication } from '../window/application.ts'
import type { Page } from '../window/page.ts'
import { chooseRetail } from '../window/small-shop.ts'

const USERNAME = 'اسم المستخدم'
const DISPLAY_NAME = 'الاسم المعروض'

let application: RunningApplication
/** The form for the first administrator. */
let page: Page

beforeAll(async () => {
  application = await startApplication({ folder: temporaryFolder() })
  page = await chooseRetail(application)
  await page.find('textbox', USERNAME)
})
afterAll(() => application.stop())

const names = () =>
  page.evaluate(`Array.from(document.querySelectorAll('input'), field => field.value).slice(0, 2)`)

/** Whether the event's default action survives, at a field that stops propagation as a dialog might. */
const reachesBrowser = (kind: string, type: string, init: object) =>
  page.evaluate(`{
    const field = document.querySelector('input')
    field.addEventListener('${type}', event => event.stopPropagation(), { once: true })
    field.dispatchEvent(new ${kind}('${type}', { bubbles: true, cancelable: true, ...${JSON.stringify(init)} }))
  }`)

test("the browser's shortcuts do nothing, but the page still receives their key events", async () => {
  const shortcuts = ['F5', 'F7', 'Shift+Escape', ...[...'wrpsfnkj'].map(letter => `Control+${letter}`)]
  await page.type('textbox', USERNAME, 'owner')
  await page.evaluate(
    `heard = []; addEventListener('keydown', event => heard.push([event.key, event.defaultPrevented]))`,
  )
  await page.press(...shortcuts, 'Backspace', '1')
  // A stroke is heard by its last part: 'Shift+Escape' arrives as 'Escape'. Backspace and 1 are
  // not prevented, which turns owner into owne1.
  expect(await page.evaluate('heard')).toEqual([
    ...shortcuts.map(stroke => [stroke.split('+').at(-1), true]),
    ['Backspace', false],
    ['1', false],
  ])
  expect(await names()).toEqual(['owne1', ''])
})

// The second entry of a row says whether the default action survives. On an Arabic layout the key
// is an Arabic letter, so the shortcut has to be recognized by its keyCode: 67 is C and 87 is W.
// Alt+Left and the keypad's Alt+4 report the same key and differ only in their code.
test.each([
  ['Ctrl+C on an Arabic layout', true, { ctrlKey: true, key: 'ؤ', keyCode: 67 }],
  ['Ctrl+W on an Arabic layout', false, { ctrlKey: true, key: 'ص', keyCode: 87 }],
  ['Ctrl+Shift+Left', true, { ctrlKey: true, shiftKey: true, key: 'ArrowLeft' }],
  ['Ctrl+Shift+Delete', false, { ctrlKey: true, shiftKey: true, key: 'Delete' }],
  ['Ctrl+Plus', false, { ctrlKey: true, key: '+' }],
  ['Alt+Left', false, { altKey: true, key: 'ArrowLeft', code: 'ArrowLeft' }],
  ["a scanner's Alt+4 on the keypad", true, { altKey: true, key: 'ArrowLeft', code: 'Numpad4' }],
  ['AltGr+2', true, { ctrlKey: true, altKey: true, key: '@' }],
  ['Alt+F4', true, { altKey: true, key: 'F4' }],
  ["a keyboard's reload key", false, { key: 'BrowserRefresh' }],
  ['F12 in a build that is not installed', true, { key: 'F12' }],
])('%s is left to the browser: %s', async (_, expected, init) => {
  expect(await reachesBrowser('KeyboardEvent', 'keydown', init)).toBe(expected)
})

test("the wheel scrolls but doesn't zoom, and the browser's menu stays shut", async () => {
  expect(await reachesBrowser('WheelEvent', 'wheel', {})).toBe(true)
  expect(await reachesBrowser('WheelEvent', 'wheel', { ctrlKey: true })).toBe(false)
  expect(await reachesBrowser('MouseEvent', 'contextmenu', {})).toBe(false)
})

test('the menu of a field cuts and pastes, by mouse or by keys, and closes when a scan starts', async () => {
  await page.type('textbox', USERNAME, 'نورة')
  await page.press('Control+a')
  await page.press('Shift+F10')
  await page.click('menuitem', 'قص')
  await expect.poll(names).toEqual(['', ''])

  await page.rightClick('textbox', DISPLAY_NAME)
  await page.find('menuitem', 'لصق')
  await page.press('ArrowDown', 'Enter')
  await expect.poll(names).toEqual(['', 'نورة'])

  await page.rightClick('textbox', USERNAME)
  await page.find('menuitem', 'لصق')
  // The digits of a scan must close the menu and still land in the field, with none of them lost
  // to the menu.
  await page.press(...'628')
  await page.gone('لصق')
  expect(await names()).toEqual(['628', 'نورة'])
})

test('a dropped file is taken by a file chooser, and refused beside it', async () => {
  // The listener notes the type of each target whose dragover was prevented. Dragover repeats
  // while a file is held over a target, so a set keeps each type once: 'text' for the field, and
  // no 'file' for the chooser.
  await page.evaluate(`
    document.body.insertAdjacentHTML('afterbegin', '<input type="file" id="zone" aria-label="Zone">')
    refused = new Set()
    addEventListener('dragover', event => event.defaultPrevented && refused.add(event.target.type))`)
  const file = join(root, 'package.json')
  await page.drop('textbox', USERNAME, file)
  await page.drop('button', 'Zone', file)
  await expect.poll(() => page.evaluate('zone.files[0]?.name')).toBe('package.json')
  expect(await page.evaluate('[...refused]')).toEqual(['text'])
  // The chooser sits ahead of the form, where names and reachesBrowser would take it for the first
  // input.
  await page.evaluate('zone.remove()')
})

test("the window has the application's icon", async () => {
  const type = `fetch(document.querySelector('[rel=icon]').href).then(icon => icon.headers.get('content-type'))`
  expect(await page.evaluate(type)).toBe('image/svg+xml')
})
