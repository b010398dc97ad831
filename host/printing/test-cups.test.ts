/*
 * Stops a child process that runs a print server, and checks that it ends by the signal without a
 * complaint.
 */
import { spawn } from 'node:child_process'
import { once } from 'node:events'
import { join } from 'node:path'
import { text } from 'node:stream/consumers'
import { expect, test } from 'vitest'
import { endWithTests } from '#main/testing/end-with-tests.ts'

test('the print server ends with a test that was stopped, and keeps none of its output open', async () => {
  const child = endWithTests(spawn(process.execPath, [join(import.meta.dirname, 'test-cups.child.ts')]))
  // This event waits for the output streams too, so a surviving process that held them would keep
  // the test from ending.
  const closed = once(child, 'close')
  const complaints = text(child.stderr)
  // The child prints its first line once the server is up, so the signal can't come before there
  // is one.
  await once(child.stdout, 'data')
  child.kill()
  expect(await complaints).toBe('')
  expect(await closed).toEqual([null, 'SIGTERM'])
})
