/*
 * Starts a browser under company policies and checks which obstacle the host reports when a window
 * can't load. Each case writes its policies to a temporary folder and wraps the browser in a
 * script that mounts this folder over the system's policy folder. The host gets the script through
 * `KOLVEN_BROWSER`.
 */
import { spawnSync } from 'node:child_process'
import { existsSync, mkdirSync, mkdtempSync, rmSync, writeFileSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { expect, onTestFinished, test, vi } from 'vitest'
import { findBrowser } from './find-browser.ts'
import { createTestHost, windowOptions } from './test-window.ts'

const browser = findBrowser()
const POLICIES = '/etc/chromium'
/**
 * A bind mount needs an existing target, and `unshare` the right to make a mount namespace;
 * without either, the cases are skipped.
 */
const canSetPolicies = existsSync(POLICIES) && spawnSync('unshare', ['--mount', 'true']).status === 0

/** A browser that alone on this machine finds these policies. */
function browserWith(policies: object): string {
  const folder = mkdtempSync(join(tmpdir(), 'kolven-policies-'))
  onTestFinished(() => rmSync(folder, { recursive: true }))
  const managed = join(folder, 'policies', 'managed')
  mkdirSync(managed, { recursive: true })
  writeFileSync(join(managed, 'company.json'), JSON.stringify(policies))
  const start = `mount --bind ${folder} ${POLICIES} && exec ${browser} "$@"`
  const program = join(folder, 'browser')
  // The word `sh` after the quoted command becomes its `$0`; without it, the browser would lose
  // its first argument.
  writeFileSync(program, `#!/bin/sh\nexec unshare --mount sh -c '${start}' sh "$@"\n`, { mode: 0o755 })
  return program
}

const everything = { URLBlocklist: ['*'] }
test.runIf(canSetPolicies).each([
  [{ RemoteDebuggingAllowed: false }, 'forbidden'],
  [{ DeveloperToolsAvailability: 2 }, 'forbidden'],
  [everything, 'blocked'],
  [{ ...everything, URLAllowlist: ['kolvenpos.localhost'] }, undefined],
])('a company with the policies %o learns what keeps the window away: %s', async (policies, obstacle) => {
  vi.stubEnv('KOLVEN_BROWSER', browserWith(policies))
  const { host, remove } = createTestHost()
  const closed = new Promise<void>(resolve => host.onAllWindowsClosed(resolve))
  onTestFinished(remove)
  const opening = host.openWindow(windowOptions())
  // A rejection becomes a value here, whether opening or loading failed, so the last case must
  // yield undefined.
  const failure = await opening.then(window => window.loaded).catch((reason: unknown) => reason)
  expect(failure).toEqual(obstacle && expect.objectContaining({ name: 'BrowserUnreachable', obstacle }))
  await opening
    .then(window => window.close())
    .then(
      () => closed,
      () => undefined,
    )
})
