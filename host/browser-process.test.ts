/*
 * Checks how the start of a browser fails, with shell scripts in place of the browser and a stub
 * in place of its protocol connection. The obstacle in the error has to tell a policy that forbids
 * the connection from plain silence.
 */
import { mkdtempSync, rmSync, writeFileSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { afterAll, expect, test } from 'vitest'
import { attachToPage } from './blank-page.ts'
import { startBrowser } from './browser-process.ts'
import type { ProtocolClient } from './protocol-client.ts'

const folder = mkdtempSync(join(tmpdir(), 'kolven-silent-'))
afterAll(() => rmSync(folder, { recursive: true }))

const ofAPolicy = 'DevTools remote debugging is disallowed by the system admin.'
// The 60 seconds of the first case show that the words on stderr end the wait, not the timer. Exit
// code 0 counts as a profile in use, so the last case is started again and again until its 2
// seconds are over.
test.skipIf(process.platform !== 'linux').concurrent.each([
  ['says that a policy forbids it', `echo '${ofAPolicy}' >&2`, 60_000, 'forbidden'],
  ['never answers', ':', 200, 'silent'],
  ['is closed by the user before it answers', 'exit 0', 2_000, 'silent'],
])('a browser that %s is ended, and the start fails', async (name, script, answerMs, obstacle) => {
  const program = join(folder, name)
  // With exec, sleep takes the place of the shell, so the kill reaches it and leaves no process
  // behind.
  writeFileSync(program, `#!/bin/sh\n${script}\nexec sleep 60\n`, { mode: 0o755 })
  const starting = startBrowser(program, folder, [], answerMs)
  await expect(starting).rejects.toMatchObject({ name: 'BrowserUnreachable', obstacle })
})

test('a browser whose policy forbids developer tools answers, and gives no page away', async () => {
  const send = () => Promise.reject(new Error('Target.attachToTarget: Not allowed'))
  await expect(
    attachToPage({ send } as Partial<ProtocolClient> as ProtocolClient, 'page'),
  ).rejects.toMatchObject({
    name: 'BrowserUnreachable',
    obstacle: 'forbidden',
  })
})
