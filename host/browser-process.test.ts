import { mkdtempSync, rmSync, writeFileSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { afterAll, expect, test } from 'vitest'
import { startBrowser } from './browser-process.ts'

const folder = mkdtempSync(join(tmpdir(), 'kolven-silent-'))
afterAll(() => rmSync(folder, { recursive: true }))

const ofAPolicy = 'DevTools remote debugging is disallowed by the system admin.'
test.skipIf(process.platform !== 'linux').concurrent.each([
  ['says that a policy forbids it', `echo '${ofAPolicy}' >&2`, 60_000, true],
  ['never answers', ':', 200, false],
])('a browser that %s is ended, and the start fails', async (name, script, answerMs, isForbidden) => {
  const program = join(folder, name)
  writeFileSync(program, `#!/bin/sh\n${script}\nexec sleep 60\n`, { mode: 0o755 })
  const starting = startBrowser(program, folder, [], answerMs)
  await expect(starting).rejects.toMatchObject({ name: 'BrowserUnreachable', isForbidden })
})
