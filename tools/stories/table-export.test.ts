/*
 * Drives a PDF export from the application's page to the file on disk, then reads that file back.
 * Page size, title and labels are checked page by page; the cells are checked over the joined
 * text, because a part of the table can run over several pages.
 */
import { readFileSync } from 'node:fs'
import { join } from 'node:path'
import { expect, test } from 'vitest'
import { fontsOf, pagesOf } from '#host/printing/test-pdf.ts'
import { gridSection, testTable } from '#main/reports/table-export/test-table.ts'
import { temporaryFolder } from '#main/testing/temporary-folder.ts'
import { startApplication } from '../window/application.ts'
import { employ, signIn } from '../window/small-shop.ts'
import { shownPath } from '../wine/windows-command.ts'

test('a wide table becomes a PDF in parts, with its labels and its number on every page', async () => {
  const exports = temporaryFolder()
  const environment = { KOLVENPOS_EXPORT_TEST_DIR: exports }
  await using application = await startApplication({
    folder: temporaryFolder(),
    track: 'retail',
    environment,
  })
  const { page } = application
  await employ(page)
  await signIn(page)

  const section = gridSection(9, 60)
  const table = { ...testTable({ title: 'A <b> & B', sections: [section] }), format: 'pdf' }
  const filePath = join(exports, 'sales.pdf')
  expect(await page.evaluate(`desktopApi.exports.table(${JSON.stringify(table)})`)).toEqual({
    saved: true,
    filePath: shownPath(filePath),
  })

  const pdf = readFileSync(filePath)
  const pages = pagesOf(pdf)
  expect(pages.length).toBeGreaterThan(3)
  for (const [index, { widthMm, heightMm, text }] of pages.entries()) {
    expect([widthMm, heightMm]).toEqual([297, 210])
    expect(text).toContain(`A &lt;b&gt; &amp; B — ${index + 1} / ${pages.length}`)
    // Only a column label can match: in a cell such as R1C1 the C follows a digit, so there is no
    // word boundary before it.
    expect(text).toMatch(/\bC1\b/)
  }
  const [, first = '', second = ''] = pages
    .map(({ text }) => text)
    .join(' ')
    .split(/B \([12]\)/)
  // Both sides are sorted as strings, so the order of the text doesn't matter, but a missing or
  // doubled cell does.
  const cellsIn = (text: string) => text.match(/R\d+C\d/g)?.toSorted()
  const cellsOf = (columns: number[]) =>
    section.rows.flatMap(row => columns.map(column => row[column - 1])).toSorted()
  expect(cellsIn(first)).toEqual(cellsOf([1, 2, 3, 4, 5, 6, 7]))
  // Column 1 is repeated beside 8 and 9, so nine columns give 7 + 3 cells per row.
  expect(cellsIn(second)).toEqual(cellsOf([1, 8, 9]))
  // the exporter's name is Arabic
  expect(fontsOf(pdf).join()).toMatch(/IBMPlexSansArabic|NotoSansArabic|SegoeUI|Tahoma/)
})
