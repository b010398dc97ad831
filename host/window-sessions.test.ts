/*
 * Closes the sessions while a window is still being opened, and checks that the opening is refused
 * instead of waiting forever.
 */
import { mkdtempSync, rmSync, writeFileSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { expect, onTestFinished, test, vi } from 'vitest'
import { findBrowser } from './find-browser.ts'
import { windowOptions } from './test-window.ts'
import { thisSystem } from './this-system.ts'
import { createWindowSessions } from './window-sessions.ts'

test.skipIf(process.platform !== 'linux')(
  'who quits does not wait for a sign-in that stands in the place of the window',
  async () => {
    const folder = mkdtempSync(join(tmpdir(), 'kolven-sessions-'))
    onTestFinished(() => rmSync(folder, { recursive: true, force: true, maxRetries: 5 }))
    const program = join(folder, 'browser')
    // Bash swaps the --app argument for one that opens no window, so the browser runs but the
    // awaited window never comes.
    writeFileSync(program, `#!/bin/bash\nexec "${findBrowser()}" "\${@/--app=*/--no-startup-window}"\n`, {
      mode: 0o755,
    })
    const environment = { ...process.env, DISPLAY: '', WAYLAND_DISPLAY: '', KOLVEN_BROWSER: program }
    const system = { ...thisSystem, environment }
    const sessions = createWindowSessions({ system, userData: () => folder, onAllClosed: vi.fn() })
    const opened = sessions.openWindow(windowOptions())
    // Attached before close(), so that the rejection already has a handler when it arrives.
    const refused = expect(opened).rejects.toMatchObject({ name: 'BrowserUnreachable' })
    await sessions.close()
    await refused
  },
)
