/*
 * Checks the host's Windows behaviour against a `TestWindows` object passed as its system. A test
 * sets which programs exist or queues answers, calls the host, and then reads what was started,
 * asked or exited with. An `Error` in the queue makes that request fail. Each test has its own
 * object and application folder, and `console.error` is silenced but still recorded.
 */
import { mkdtempSync, readFileSync, rmSync, writeFileSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { findBrowser } from './find-browser.ts'
import { createDesktopHost } from './index.ts'
import { TestWindows } from './test-windows.ts'

let application: string
let windows: TestWindows
beforeEach(() => {
  application = mkdtempSync(join(tmpdir(), 'kolven-windows-'))
  writeFileSync(join(application, 'package.json'), '{"version":"1.2.3"}')
  windows = new TestWindows()
  vi.spyOn(console, 'error').mockReturnValue()
})
afterEach(() => {
  vi.restoreAllMocks()
  rmSync(application, { recursive: true })
})
const createHost = () => createDesktopHost({ application, arguments: [], system: windows })

test('a relaunch runs the quit listeners, starts a detached successor, and exits', async () => {
  const host = createHost()
  const startedAtQuit: number[] = []
  // The count taken inside the listener is 0, which proves that it ran before the successor was
  // started.
  host.onQuit(() => void startedAtQuit.push(windows.started.length))
  await host.relaunch()
  expect(startedAtQuit).toEqual([0])
  expect(windows.started).toEqual([
    { ...windows.ownCommand, environment: { KOLVEN_RELAUNCHED: '1' }, detached: true },
  ])
  expect(windows.exitCodes).toEqual([0])
})

test('a successor that cannot be started is reported, and the process exits with 1', async () => {
  windows.programs = []
  await createHost().relaunch()
  expect(console.error).toHaveBeenCalledWith(expect.stringContaining('start itself again'), expect.any(Error))
  // Here `exit` records the code and returns, so a single 1 shows that the failure path does not
  // go on to exit with 0.
  expect(windows.exitCodes).toEqual([1])
})

test.each([
  ['Ctrl+C', 'SIGINT'],
  ['Ctrl+Break', 'SIGBREAK'],
  ['closing the console', 'SIGHUP'],
] as const)('%s quits gracefully', async (_, signal) => {
  const onQuit = vi.fn()
  createHost().onQuit(onQuit)
  // Calls the handler that the host registered; without one nothing happens, and the poll below
  // fails.
  windows.signals.get(signal)?.()
  await expect.poll(() => windows.exitCodes).toEqual([0])
  expect(onQuit).toHaveBeenCalledOnce()
})

test('an error is shown by Notepad where the dialogs have broken down', async () => {
  const notepad = 'C:\\Windows\\System32\\notepad.exe'
  windows.programs = [notepad]
  // This failure meets the dialog request, so the host falls back to Notepad, with a text file as
  // its first argument.
  windows.answers.push(new Error('Cannot find module serve-desk.js'))
  await createHost().showError('KOLVENPOS', 'ملف مفقود')
  const [started] = windows.started
  expect(started?.program).toBe(notepad)
  expect(readFileSync(started?.args[0] ?? '', 'utf8')).toBe('KOLVENPOS\n\nملف مفقود')
})

test('an installed build keeps its data in APPDATA', () => {
  writeFileSync(join(application, 'installed.json'), '{}')
  expect(createHost().folders.userData).toBe('C:\\Users\\نورة\\AppData\\Roaming\\KOLVENPOS')
  // A network path must keep both leading backslashes when the folder name is appended.
  windows.environment.APPDATA = '\\\\server\\noura'
  expect(createHost().folders.userData).toBe('\\\\server\\noura\\KOLVENPOS')
})

test('Windows is asked for the documents folder until it has answered', async () => {
  const find = createHost().folders.documents
  const moved = 'C:\\Users\\نورة\\Cloud\\ملفاتي'
  // The failed first call yields the default folder and is not remembered. The second gets the
  // moved folder, which the third reuses, so three calls make two requests.
  windows.answers.push(new Error('Blocked'), moved)
  expect([await find(), await find(), await find()]).toEqual(['C:\\Users\\نورة\\Documents', moved, moved])
  expect(windows.asked).toEqual(Array(2).fill({ task: 'knownFolder', input: 'Documents' }))
})

test('only addresses and documents are opened, and a missing viewer is reported', async () => {
  const host = createHost()
  const document = "C:\\Temp\\فاتورة [1]'.pdf"
  expect(await host.openInBrowser('file:///C:/Windows/notepad.exe')).toBe(false)
  expect(await host.openFile('C:\\Windows\\notepad.exe')).toBe(false)
  expect(await host.openInBrowser('https://example.com/a b?c="d"&e')).toBe(true)
  windows.answers.push(new Error('No application is associated'))
  expect(await host.openFile(document)).toBe(false)
  // The refused scheme and the `.exe` file never reach Windows, while the document that fails
  // does. The address arrives encoded, its space as `%20` and its quotes as `%22`.
  expect(windows.asked).toEqual([
    { task: 'openDocument', input: 'https://example.com/a%20b?c=%22d%22&e' },
    { task: 'openDocument', input: document },
  ])
})

test('a file is shown in the folder window', () => {
  createHost().revealFile('C:\\a,b\\report.txt')
  expect(windows.asked).toEqual([{ task: 'revealInFolder', input: 'C:\\a,b\\report.txt' }])
})

const edge = 'C:\\Program Files (x86)\\Microsoft\\Edge\\Application\\msedge.exe'
const chrome = 'C:\\Local\\Google\\Chrome\\Application\\chrome.exe'
const own = 'C:\\My tools\\own.exe'
// The columns are title, installed programs, `KOLVEN_BROWSER` and expected result. Edge wins the
// first row although Chrome is listed before it, so the order of `programs` does not decide. `own`
// is found as `own.exe` through the quoted `PATH` entry; when it is missing, the installed Edge
// does not replace it.
test.each([
  ['Edge before Chrome', [chrome, edge], undefined, edge],
  ["the user's own Chrome", [chrome], undefined, chrome],
  ['the one named by its path', [edge, own], own, own],
  ['the one named without its ending', [edge, own], 'own', own],
  ['none when the named one is missing', [edge], 'own', undefined],
])('the browser is %s', (_, programs, named, found) => {
  windows.programs = programs
  Object.assign(windows.environment, {
    'ProgramFiles(x86)': 'C:\\Program Files (x86)',
    LOCALAPPDATA: 'C:\\Local',
    PATH: 'D:\\Win;"C:\\My tools";',
    KOLVEN_BROWSER: named,
  })
  expect(findBrowser(windows)).toBe(found)
})
