import { spawn } from 'node:child_process'
import { join } from 'node:path'
import { expect, test } from 'vitest'
import { endWithTests } from '#main/testing/end-with-tests.ts'
import { outputOf } from '#main/testing/output-of.ts'
import { findDialog } from './test-dialogs.ts'

// again when another test's window has taken the keyboard
test.runIf(process.platform === 'win32').each([
  ['takes', 'of a letter'],
  ['leaves', 'of a receipt, while the cashier scans on,'],
])(
  "a driver's dialog comes in front by itself, and %s the keyboard: that %s",
  { retry: 5 },
  async keyboard => {
    // both end with each try, or the next one would press the button of the last
    using _notepad = spawn(join(process.env.SystemRoot ?? '', 'notepad.exe'))
    const till = await findDialog('Untitled - Notepad')
    const script = join(import.meta.dirname, 'driver-dialogs.child.ts')
    using driver = endWithTests(spawn(process.execPath, [script, keyboard]))
    const words = outputOf(driver.stdout)
    const dialog = await findDialog('Driver')
    till.takeKeyboard()
    await expect.poll(dialog.isOnTop).toBe(true)
    const owner = keyboard === 'takes' ? dialog : till
    await expect.poll(owner.hasKeyboard, { timeout: 5000 }).toBe(true)
    dialog.press(1)
    expect(await words).toBe('asks\nanswered\n')
  },
)
