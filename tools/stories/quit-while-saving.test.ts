/*
 * Starts a PDF export that is slow to write, stops the application once a print job shows up on
 * disk, and expects both the chosen folder and the job folder to be empty.
 */
import { globSync, readdirSync } from 'node:fs'
import { join } from 'node:path'
import { expect, test } from 'vitest'
import { SALES, testTable } from '#main/reports/table-export/test-table.ts'
import { temporaryFolder } from '#main/testing/temporary-folder.ts'
import { startApplication } from '../window/application.ts'

test('quitting in the middle of a PDF leaves neither half a file nor its page', async () => {
  const [folder, chosen] = [temporaryFolder(), temporaryFolder()]
  await using application = await startApplication({ folder })
  const jobs = () => globSync('print-jobs/*', { cwd: folder })
  // a page that takes longer to write than the window takes to close
  const rows = Array(20_000).fill(['<'.repeat(1000)])
  const table = { ...testTable({ sections: [{ ...SALES, rows }] }), format: 'pdf' }
  // The void drops the promise, so evaluate returns at once and the dialog can be answered.
  await application.page.evaluate(`void desktopApi.exports.table(${JSON.stringify(table)})`)
  const dialog = await application.nextDialog()
  dialog.accept(join(chosen, 'sales.pdf'))
  // Polls every 5 ms to catch the job while it is still being written.
  await expect.poll(jobs, { interval: 5 }).toHaveLength(1)

  await application.stop()
  expect([readdirSync(chosen), jobs()]).toEqual([[], []])
})
