/*
 * Checks what the host hands to the system's programs, with shell scripts standing in for the real
 * ones. Each test gets a new folder at the front of the PATH; `install` puts scripts there that
 * note their arguments, and the test reads the notes back. Environment, spies and folder are
 * undone after each test.
 */
import { chmodSync, existsSync, mkdirSync, mkdtempSync, readFileSync, rmSync, writeFileSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { afterEach, beforeEach, describe, expect, test, vi } from 'vitest'
import { showError } from './dialogs/error-dialog.ts'
import { findBrowser } from './find-browser.ts'
import { openAddress } from './open-address.ts'
import { openFile } from './open-file.ts'
import { revealFile } from './reveal-file.ts'
import { thisSystem } from './this-system.ts'

let folder: string
beforeEach(() => {
  folder = mkdtempSync(join(tmpdir(), 'kolven-programs-'))
  // The usual folders stay on the PATH because the scripts themselves need `mv`.
  vi.stubEnv('PATH', `${folder}:/usr/bin:/bin`)
})
afterEach(() => {
  vi.unstubAllEnvs()
  vi.restoreAllMocks()
  rmSync(folder, { recursive: true })
})

/** A fake program that records its arguments, one per line. */
function install(name: string, exitCode = 0): { program: string; noted: () => string[] } {
  const program = join(folder, name)
  const notes = join(folder, `${name}.notes`)
  // The notes are written under another name and then renamed, so a test that reads while the
  // script still runs sees all of them or none.
  writeFileSync(
    program,
    `#!/bin/sh\nprintf '%s\\n' "$@" > "${notes}.part"; mv "${notes}.part" "${notes}"; exit ${exitCode}\n`,
  )
  chmodSync(program, 0o755)
  return {
    program,
    // An empty list means that the program never ran. An argument with a line break in it takes up
    // two entries.
    noted: () => (existsSync(notes) ? readFileSync(notes, 'utf8').trimEnd().split('\n') : []),
  }
}

describe.skipIf(process.platform !== 'linux')("the system's programs", () => {
  test('an error reaches the dialog as separate arguments, and stderr as one line', async () => {
    const log = vi.spyOn(console, 'error').mockReturnValue()
    const zenity = install('zenity')
    vi.stubEnv('DISPLAY', ':0')
    await showError(thisSystem, 'KOLVENPOS', '"$(id)" <b>\n--second', new AbortController().signal)
    // The last two entries are a single argument, split at its line break: `--second` is part of
    // the text and not an option. The unchanged `$(id)` shows that no shell has read it.
    expect(zenity.noted()).toEqual([
      '--title=KOLVENPOS',
      '--error',
      '--no-markup',
      '--text="$(id)" <b>',
      '--second',
    ])
    expect(log.mock.calls).toEqual([['KOLVENPOS: "$(id)" <b> --second']])
  })

  // Two limits are tested: 1000 characters for the long line, and 25 lines for the many, of which
  // 24 are whole and the last carries the ellipsis.
  test.each([
    ['a long line', 'س'.repeat(5000), `${'س'.repeat(1000)}…`],
    ['many lines', 'a\n'.repeat(5000), `${'a\n'.repeat(24)}a…`],
  ])('of an error with %s the dialog shows the beginning, and stderr all', async (_, text, shown) => {
    const log = vi.spyOn(console, 'error').mockReturnValue()
    const zenity = install('zenity')
    vi.stubEnv('DISPLAY', ':0')
    await showError(thisSystem, 'KOLVENPOS', text, new AbortController().signal)
    // Skips the three options before the text, then joins its lines again.
    expect(zenity.noted().slice(3).join('\n')).toBe(`--text=${shown}`)
    // The title in front makes even the text of 5000 characters longer than that.
    expect(log.mock.calls[0]?.[0].length).toBeGreaterThan(5000)
  })

  test('an argument that no program can be given is a failed outcome, not an exception', async () => {
    const { program } = install('lp')
    // The system ends an argument at a NUL, so Node refuses to pass one on; `execute` has to turn
    // that into an outcome.
    expect(await thisSystem.execute({ program, args: ['Till\0'] })).toMatchObject({ status: null })
  })

  test('without a display no dialog is started', async () => {
    vi.spyOn(console, 'error').mockReturnValue()
    const zenity = install('zenity')
    vi.stubEnv('DISPLAY', '').stubEnv('WAYLAND_DISPLAY', '')
    await showError(thisSystem, 'KOLVENPOS', 'text', new AbortController().signal)
    expect(zenity.noted()).toEqual([])
  })

  test('only web and mail addresses are opened', async () => {
    const opener = install('xdg-open')
    for (const address of ['smb://example.com', 'file:///etc/passwd', 'javascript:1', '--help', ''])
      expect(await openAddress(thisSystem, address)).toBe(false)
    expect(opener.noted()).toEqual([])
    // The scheme is lowercased, and space and quotes are escaped, so the program gets a normalised
    // address and not the text as given.
    expect(await openAddress(thisSystem, 'HTTPS://example.com/a b?c="d"&e=$(id)')).toBe(true)
    expect(opener.noted()).toEqual(['https://example.com/a%20b?c=%22d%22&e=$(id)'])
  })

  test('an address that the system refuses, or that is too long for it, counts as not opened', async () => {
    install('xdg-open', 3)
    expect(await openAddress(thisSystem, 'mailto:help@example.com')).toBe(false)
    install('xdg-open')
    // Linux takes at most 128 KiB for one argument, so the program can't even be started, although
    // this script would exit with 0.
    expect(await openAddress(thisSystem, `https://example.com/${'a'.repeat(200_000)}`)).toBe(false)
  })

  test('a document opens in its viewer, and nothing that the system might run', async () => {
    const opener = install('xdg-open')
    // The last ending counts, so `.pdf.desktop` is refused. The last two paths show that a good
    // ending isn't enough by itself.
    for (const path of ['/tmp/a.pdf.desktop', '/tmp/a', '--a.pdf', 'https://example.com/a.pdf'])
      expect(await openFile(thisSystem, path)).toBe(false)
    expect(opener.noted()).toEqual([])
    // Upper case in the ending makes no difference.
    expect(await openFile(thisSystem, '/tmp/فاتورة $(id).PDF')).toBe(true)
    expect(opener.noted()).toEqual(['/tmp/فاتورة $(id).PDF'])
    install('xdg-open', 3)
    expect(await openFile(thisSystem, '/tmp/a.png')).toBe(false)
  })

  test('a file is selected in the file manager; without one its folder opens', async () => {
    const opener = install('xdg-open')
    const fileManager = install('dbus-send')
    await revealFile(thisSystem, "/tmp/a, b/Noura's.txt")
    // The comma must arrive as `%2C`, or dbus-send would take the one address for two.
    expect(fileManager.noted().slice(-2)).toEqual([
      "array:string:file:///tmp/a%2C%20b/Noura's.txt",
      'string:',
    ])
    expect(opener.noted()).toEqual([])

    // Exit code 1 makes `startProgram` return false, which is what sends `revealFile` on to the
    // folder.
    install('dbus-send', 1)
    await revealFile(thisSystem, "/tmp/a, b/Noura's.txt")
    expect(opener.noted()).toEqual(['/tmp/a, b'])
  })

  test('the browser is KOLVEN_BROWSER, or else the first found on the PATH', () => {
    const chrome = install('google-chrome')
    const own = install('my-browser')
    mkdirSync(join(folder, 'chromium')) // a folder is no program
    // The PATH here is the temporary folder alone, so a browser installed on the computer isn't
    // found through it.
    const browserWith = (named?: string) =>
      findBrowser({ ...thisSystem, environment: { PATH: folder, KOLVEN_BROWSER: named } })
    expect(browserWith()).toBe(chrome.program)
    expect(browserWith('my-browser')).toBe(own.program)
    expect(browserWith(own.program)).toBe(own.program)
    // A named browser that doesn't exist gives nothing, even though `google-chrome` is on the
    // PATH.
    expect(browserWith('none-such')).toBeUndefined()
  })
})
