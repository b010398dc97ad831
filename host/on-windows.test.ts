import { mkdtempSync, rmSync, writeFileSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { findBrowser } from './find-browser.ts'
import { createDesktopHost } from './index.ts'
import { POWERSHELL, TestWindows } from './test-windows.ts'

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
  expect(windows.exitCodes).toEqual([1])
})

test.each([
  ['Ctrl+C', 'SIGINT'],
  ['Ctrl+Break', 'SIGBREAK'],
  ['closing the console', 'SIGHUP'],
] as const)('%s quits gracefully', async (_, signal) => {
  const onQuit = vi.fn()
  createHost().onQuit(onQuit)
  windows.signals.get(signal)?.()
  await expect.poll(() => windows.exitCodes).toEqual([0])
  expect(onQuit).toHaveBeenCalledOnce()
})

test('an installed build keeps its data in APPDATA', () => {
  writeFileSync(join(application, 'installed.json'), '{}')
  expect(createHost().folders.userData).toBe('C:\\Users\\نورة\\AppData\\Roaming\\KOLVENPOS')
  windows.environment.APPDATA = '\\\\server\\noura'
  expect(createHost().folders.userData).toBe('\\\\server\\noura\\KOLVENPOS')
})

test.each([
  ['documents', 'MyDocuments', 'Documents'],
  ['desktop', 'DesktopDirectory', 'Desktop'],
] as const)(
  'Windows is asked for the %s folder without blocking, until it has answered',
  async (place, name, usual) => {
    const find = createHost().folders[place]
    const moved = 'C:\\Users\\نورة\\Cloud\\ملفاتي'
    windows.outcomes.push(
      { status: 1, stdout: '', stderr: 'Blocked' },
      { status: 0, stdout: `\ufeff${moved}\r\n`, stderr: '' },
    )
    expect([await find(), await find(), await find()]).toEqual([`C:\\Users\\نورة\\${usual}`, moved, moved])
    expect(windows.executed).toMatchObject(Array(2).fill({ environment: { KOLVEN_FOLDER: name } }))
    expect(windows.ran).toEqual([])
  },
)

test('the text of an error reaches its dialog by the environment, never as part of the script', async () => {
  const text = "'); Remove-Item C:\\ #"
  await createHost().showError('KOLVENPOS', text)
  expect(windows.executed).toMatchObject([{ program: POWERSHELL, environment: { KOLVEN_TEXT: text } }])
  expect(windows.executed[0]?.args.join(' ')).not.toContain('Remove-Item')
})

test("addresses and files go to Windows' own programs, named by their full path", async () => {
  const host = createHost()
  expect(await host.openInBrowser('file:///C:/Windows/notepad.exe')).toBe(false)
  expect(await host.openInBrowser('https://example.com/a b?c="d"&e')).toBe(true)
  host.revealFile('C:\\a, b\\report.txt')
  expect(windows.started.map(({ program, args }) => [program, ...args])).toEqual([
    [
      'D:\\Win\\System32\\rundll32.exe',
      'url.dll,FileProtocolHandler',
      'https://example.com/a%20b?c=%22d%22&e',
    ],
    ['D:\\Win\\explorer.exe', '/select,', 'C:\\a, b\\report.txt'],
  ])
})

test('a document goes to its viewer by the environment, and a missing viewer is reported', async () => {
  const path = "C:\\Temp\\فاتورة [1]'.pdf"
  expect(await createHost().openFile(path)).toBe(true)
  expect(windows.executed).toMatchObject([{ program: POWERSHELL, environment: { KOLVEN_FILE: path } }])
  windows.outcomes.push({ status: 1, stdout: '', stderr: 'No application is associated' })
  expect(await createHost().openFile(path)).toBe(false)
})

const edge = 'C:\\Program Files (x86)\\Microsoft\\Edge\\Application\\msedge.exe'
const chrome = 'C:\\Local\\Google\\Chrome\\Application\\chrome.exe'
const own = 'C:\\My tools\\own.exe'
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
