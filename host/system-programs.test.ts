import { chmodSync, existsSync, mkdtempSync, readFileSync, rmSync, writeFileSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { afterEach, beforeEach, describe, expect, test, vi } from 'vitest'
import { showError } from './error-dialog.ts'
import { findBrowser } from './find-browser.ts'
import { openAddress } from './open-address.ts'

let folder: string
beforeEach(() => {
  folder = mkdtempSync(join(tmpdir(), 'kolven-programs-'))
  vi.stubEnv('PATH', `${folder}:/usr/bin:/bin`)
})
afterEach(() => {
  vi.unstubAllEnvs()
  vi.restoreAllMocks()
  rmSync(folder, { recursive: true })
})

/** A program that only notes its arguments, one a line. */
function install(name: string): { program: string; noted: () => string[] } {
  const program = join(folder, name)
  const notes = join(folder, `${name}.notes`)
  writeFileSync(program, `#!/bin/sh\nprintf '%s\\n' "$@" > "${notes}.part"; mv "${notes}.part" "${notes}"\n`)
  chmodSync(program, 0o755)
  return {
    program,
    noted: () => (existsSync(notes) ? readFileSync(notes, 'utf8').trimEnd().split('\n') : []),
  }
}

describe.skipIf(process.platform !== 'linux')("the system's programs", () => {
  test('an error reaches the dialog as arguments of their own, and the error stream as one line', async () => {
    const log = vi.spyOn(console, 'error').mockReturnValue()
    const zenity = install('zenity')
    await showError('KOLVENPOS', '"$(id)" <b>\n--second', true)
    expect(zenity.noted()).toEqual([
      '--error',
      '--no-markup',
      '--title=KOLVENPOS',
      '--text="$(id)" <b>',
      '--second',
    ])
    expect(log.mock.calls).toEqual([['KOLVENPOS: "$(id)" <b> --second']])
  })

  test('without a display there is only the line', async () => {
    vi.spyOn(console, 'error').mockReturnValue()
    const zenity = install('zenity')
    await showError('KOLVENPOS', 'text', false)
    expect(zenity.noted()).toEqual([])
  })

  test('only web and mail addresses are opened', async () => {
    const opener = install('xdg-open')
    for (const address of ['http://example.com', 'file:///etc/passwd', 'javascript:1', '--help', ''])
      openAddress(address)
    openAddress('HTTPS://example.com/a b?c="d"&e=$(id)')
    await vi.waitFor(() => expect(opener.noted()).toEqual(['https://example.com/a%20b?c=%22d%22&e=$(id)']))
  })

  test('the browser is the one that is named, or else the first that is there', () => {
    const chrome = install('google-chrome')
    const own = install('my-browser')
    expect(findBrowser({ PATH: folder })).toBe(chrome.program)
    expect(findBrowser({ PATH: folder, KOLVEN_BROWSER: 'my-browser' })).toBe(own.program)
    expect(findBrowser({ PATH: folder, KOLVEN_BROWSER: own.program })).toBe(own.program)
    expect(findBrowser({ PATH: folder, KOLVEN_BROWSER: 'none-such' })).toBeUndefined()
  })
})
