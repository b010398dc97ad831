/*
 * Opens a real folder window, finds it by its title and closes it again.
 */
import { mkdtempSync, rmSync, writeFileSync } from 'node:fs'
import { basename, join } from 'node:path'
import { expect, test } from 'vitest'
import { revealFile } from '../reveal-file.ts'
import { thisSystem } from '../this-system.ts'
import { findDialog } from './test-dialogs.ts'

test.runIf(process.platform === 'win32')(
  'the folder of a file opens, also with a comma in its name',
  async () => {
    // The random ending makes the window's title unique, so that `findDialog` can't take another
    // folder's window for it.
    const folder = mkdtempSync('C:\\kolven,نورة-')
    try {
      const file = join(folder, 'report.txt')
      writeFileSync(file, '')
      await revealFile(thisSystem, file)
      const shown = await findDialog(basename(folder))
      shown.close()
      // `close` only posts a message, so the window must be gone before its folder is deleted.
      await expect.poll(shown.isOpen).toBe(false)
    } finally {
      rmSync(folder, { recursive: true })
    }
  },
)
