/*
 * Runs `attempt` in a Node process of its own, because it sets the exit code and prints its list
 * only when the process ends.
 */
import { spawnSync } from 'node:child_process'
import { join } from 'node:path'
import { expect, test } from 'vitest'

test('a picture that fails keeps no other from being taken, and the command ends with what is missing', () => {
  const script = `
    import { attempt } from ${JSON.stringify(join(import.meta.dirname, 'attempt.ts'))}
    await attempt('register', async () => { throw new Error('There are 2 buttons') })
    await attempt('dashboard', async () => console.log('taken'))`
  const run = spawnSync(process.execPath, ['--input-type=module', '--eval', script], { encoding: 'utf8' })
  // `taken` comes from the second call, so the error in the first didn't stop the script.
  expect(run).toMatchObject({ status: 1, stdout: 'taken\n' })
  expect(run.stderr).toContain('register: There are 2 buttons')
  expect(run.stderr).not.toContain('dashboard')
})
