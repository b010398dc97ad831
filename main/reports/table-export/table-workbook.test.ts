/*
 * Exports workbooks through a test shop, reads the saved files back with the xlsx library and
 * compares names, cells, shown texts and widths. The time zone and the clock are set before the
 * export, because the header carries the local time. The company is saved first too, so that its
 * line appears. The last test needs no shop and calls the sheet namer directly.
 */
import { readFileSync } from 'node:fs'
import { read, utils, type WorkSheet } from '@e965/xlsx'
import { expect, onTestFinished, test, vi } from 'vitest'
import type { ExportTable } from '#contract/table-export.ts'
import { testClock } from '#main/testing/test-clock.ts'
import { openTestShop } from '#main/testing/test-shop.ts'
import { sheetNamer } from './sheet-namer.ts'
import { gridSection, SALES, testTable } from './test-table.ts'

async function exportWorkbook(changes: Partial<ExportTable>) {
  vi.stubEnv('TZ', 'Asia/Riyadh')
  // Registered at once, so that the time zone is restored even if the test fails.
  onTestFinished(() => void vi.unstubAllEnvs())
  // Riyadh is three hours ahead of UTC, so the header must say 01:05 on 2 March.
  using _clock = testClock('2027-03-01T22:05:00.000Z')
  const { request } = await openTestShop()
  await request('printing:update-company', { name: 'Nakheel', vatNumber: '300000000000003' })
  const { filePath } = await request('export:table', { ...testTable(changes), format: 'xlsx' })
  // The reader keeps column widths only if it is asked for styles.
  const workbook = read(readFileSync(filePath ?? ''), { cellNF: true, cellStyles: true })
  return {
    names: workbook.SheetNames,
    sheets: Object.values(workbook.Sheets),
    isRightToLeft: Boolean(workbook.Workbook?.Views?.[0]?.RTL),
  }
}

/**
 * Rows come as arrays, and blank ones stay, so the expected lists show the empty line below the
 * header.
 */
const rowsOf = (sheet: WorkSheet = {}) => utils.sheet_to_json(sheet, { header: 1, blankrows: true })

test('each section is a sheet whose cells keep their types, under the header of the shop', async () => {
  // Texts that look like a formula or a number must stay texts, and so must a word in a column of
  // amounts. Both 0.004 and -0.004 come back as 0.
  const rows = [...SALES.rows, ['=1+1', null, 0.004, -0.004], ['007', '', 2, 'free'], ['short']]
  const { names, sheets, isRightToLeft } = await exportWorkbook({
    subtitle: 'February',
    sections: [{ ...SALES, rows, footer: ['Sum', null, -0.001, 12_000.5] }, gridSection(2, 0)],
  })
  expect([names, isRightToLeft]).toEqual([['By product', 'Sales'], false])
  const [first, second] = sheets
  expect(rowsOf(first)).toEqual([
    ['Sales'],
    ['Nakheel — VAT 300000000000003'],
    ['February'],
    ['Exported 02/03/2027, 01:05:00 — owner'],
    [],
    ['By product'],
    ['Product', 'Day', 'Units', 'Total'],
    ['Tea', '2027-02-01', 1200, 12_000.5],
    ['=1+1', undefined, 0, 0],
    ['007', '', 2, 'free'],
    ['short'],
    ['Sum', undefined, 0, 12_000.5],
  ])
  // These are the shown texts. The opening lines, the blank one, the heading and the labels fill
  // rows 1 to 7, so the data starts in row 8.
  expect(['C8', 'D8', 'D9', 'D12'].map(cell => first?.[cell].w)).toEqual([
    '1200',
    '12,000.50',
    '0.00',
    '12,000.50',
  ])
  expect(first?.A9.f).toBeUndefined()
  expect(rowsOf(second)).toEqual([['Sales'], [], ['C1', 'C2']])
})

test('an Arabic workbook reads from right to left, and loses no row between the slices', async () => {
  // In slices of 250, the last slice holds a single row.
  const section = gridSection(2, 1001)
  const { sheets, isRightToLeft } = await exportWorkbook({ direction: 'rtl', sections: [section] })
  expect(isRightToLeft).toBe(true)
  expect(rowsOf(sheets[0])).toEqual([
    ['Sales'],
    ['Nakheel — الرقم الضريبي 300000000000003'],
    ['أُصدر 02/03/2027, 01:05:00 — owner'],
    [],
    ['C1', 'C2'],
    ...section.rows,
  ])
})

test('a column is as wide as its label, its cells and its total as they are shown, within limits', async () => {
  const columns = [
    ...SALES.columns,
    { label: 'A label of some length' },
    { label: 'Cost', kind: 'money' } as const,
  ]
  const rows = [['x'.repeat(200), '2027-02-01', 1, 0.1 + 0.2, 'a', 1]]
  const footer = [null, null, null, null, null, 1_234_567_890]
  const { sheets } = await exportWorkbook({ sections: [{ columns, rows, footer }] })
  // The 200 letters stop at 60, and the date takes 10 + 2. Units gets the least width of 8, and
  // the first amount, shown as 0.30, the least for money, 14. The label of 22 characters gives 24,
  // and the total 1,234,567,890.00 has 16, which gives 18.
  expect(sheets[0]?.['!cols']?.map(({ wch }) => Math.round(wch ?? 0))).toEqual([60, 12, 8, 14, 24, 18])
})

/**
 * As long as the part of a name that is kept in front of a suffix.
 */
const LONG = 'x'.repeat(25)

// A suffix starts at the sheet's position and counts up while the name is taken: the second
// "SALES" gets 2, and a long name that already ends in 2 moves on to 3. With no allowed character
// left, the position alone names the sheet.
test.each([
  [
    ['a/b: c', '[?]'],
    ['a b  c', 'Sheet2'],
  ],
  [
    ['Sales', 'SALES', 'Sales'],
    ['Sales', 'SALES 2', 'Sales 3'],
  ],
  [
    [`${LONG}abcdef`, `${LONG}abcxyz`],
    [`${LONG}abc`, `${LONG} 2`],
  ],
  [
    [`${LONG} 2`, `${LONG} 2`],
    [`${LONG} 2`, `${LONG} 3`],
  ],
  [
    ['History', "'Owners'"],
    ['History 1', 'Owners'],
  ],
])('the headings %j name the sheets %j', (headings, names) =>
  expect(headings.map(sheetNamer())).toEqual(names),
)
