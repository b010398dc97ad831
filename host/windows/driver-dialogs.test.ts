import { spawn } from 'node:child_process'
import { join } from 'node:path'
import { text } from 'node:stream/consumers'
import { expect, test } from 'vitest'
import { endWithTests } from '#main/testing/end-with-tests.ts'
import { findDialog } from './test-dialogs.ts'

test.runIf(process.platform === 'win32')("a driver's dialog comes in front by itself", async () => {
  const script = join(import.meta.dirname, 'driver-dialogs.child.ts')
  const words = text(endWithTests(spawn(process.execPath, [script])).stdout)
  const dialog = await findDialog('Driver')
  await expect.poll(dialog.isOnTop).toBe(true)
  dialog.press(1)
  expect(await words).toBe('asks\nanswered\n')
})
