/*
 * Runs the export request from end to end in a test shop: the proposed name, the saved file, the
 * refusals and who may ask. The shop's paper stands in for the desktop. It records the dialogs and
 * rendered pages, and its script sets what the dialog answers or how printing fails. Several tests
 * also list the folders afterwards, because a leftover file wouldn't show in the result.
 */
import { readdirSync, readFileSync, writeFileSync } from 'node:fs'
import { join } from 'node:path'
import { expect, test } from 'vitest'
import { HostFailure } from '#host/desktop-host.ts'
import { temporaryFolder } from '#main/testing/temporary-folder.ts'
import { testClock } from '#main/testing/test-clock.ts'
import { openTestShop } from '#main/testing/test-shop.ts'
import { gridSection, SALES, testTable } from './test-table.ts'

const pdf = { ...testTable(), format: 'pdf' }

// Control characters are replaced before white space is collapsed, so the tab in the second name
// becomes a dash, while the three spaces become one. The third name is cut to 100 letters before
// the day and the extension are added.
test.each([
  ['pdf', 'Sales: 1/2', 'Sales- 1-2-2027-03-01.pdf', 'PDF'],
  ['xlsx', '../..\\a\tb   c', '..-..-a-b c-2027-03-01.xlsx', 'Excel'],
  ['xlsx', 'x'.repeat(120), `${'x'.repeat(100)}-2027-03-01.xlsx`, 'Excel'],
])('a %s named %j is proposed in the documents folder as %j', async (format, fileName, proposed, name) => {
  // Half an hour before midnight in UTC: a day taken from local time would be 2 March on a machine
  // further east.
  using _clock = testClock('2027-03-01T23:30:00.000Z')
  const { request, paper } = await openTestShop({ findDocumentsFolder: async () => '/documents' })
  const result = await request('export:table', { ...testTable({ fileName }), format })
  expect(paper.saveDialogs).toEqual([
    { proposed: join('/documents', proposed), filter: { name, extension: format } },
  ])
  expect(result).toEqual({ saved: true, filePath: join(paper.folder, proposed) })
  expect(readdirSync(paper.folder)).toEqual([proposed])
  expect(readdirSync(paper.host.temporaryFolder)).toEqual([])
})

test('after a cancelled dialog nothing is rendered', async () => {
  const { request, paper } = await openTestShop()
  paper.script.chooseFile = () => null
  expect(await request('export:table', pdf)).toEqual({ saved: false, filePath: null })
  expect(paper.rendered).toEqual([])
})

test('the test folder takes the file without a dialog', async () => {
  const exportTestFolder = temporaryFolder()
  const { request, paper } = await openTestShop({ exportTestFolder })
  await request('export:table', { ...pdf, fileName: '../sales' })
  // With its slash replaced, "../sales" stays inside the folder. This way of saving adds no day to
  // the name.
  expect(readdirSync(exportTestFolder)).toEqual(['..-sales.pdf'])
  expect(paper.saveDialogs).toEqual([])
})

test('a PDF that fails halfway gives its reason, keeps the old file and leaves no page behind', async () => {
  const { request, paper } = await openTestShop()
  const path = join(paper.folder, 'sales.pdf')
  // The old content must survive the failure, so the new file may only take this name once it is
  // complete.
  writeFileSync(path, 'last month')
  paper.script.chooseFile = () => path
  paper.script.failure = new HostFailure({ code: 'layoutTooSlow' })
  await expect(request('export:table', pdf)).rejects.toMatchObject({
    code: 'VALIDATION_FAILED',
    message: 'Laying out the document took too long.',
  })
  expect(readFileSync(path, 'utf8')).toBe('last month')
  expect(readdirSync(paper.folder)).toEqual(['sales.pdf'])
  expect(readdirSync(paper.host.temporaryFolder)).toEqual([])
})

/**
 * The four columns of SALES stay, whatever the rows hold.
 */
const withRows = (rows: unknown[]) => ({ ...pdf, sections: [{ ...SALES, rows }] })

// Empty rows count by their columns: 25,001 rows of four make 100,004 cells, just over the limit.
// The long text stands in row 901, where a check of only the first rows would miss it.
test.each([
  ['no payload', undefined, /expected object/],
  ['a blank title', { ...pdf, title: ' ' }, /text is missing/],
  ['a 21st section', { ...pdf, sections: Array(21).fill(SALES) }, /at most 20 entries/],
  ['a 50,001st row', withRows(Array(50_001).fill([])), /at most 50,000 entries/],
  ['a long text far down', withRows([...gridSection(1, 900).rows, ['x'.repeat(2001)]]), /at most 2,000/],
  ['a PDF of over 100,000 cells', withRows(Array(25_001).fill([])), /too long for one PDF/],
  ['a row that is no list', withRows(['Tea']), /expected array/],
])('%s is refused before the dialog opens', async (_, payload, reason) => {
  const { request, paper } = await openTestShop()
  await expect(request('export:table', payload)).rejects.toMatchObject({
    code: 'VALIDATION_FAILED',
    message: expect.stringMatching(reason),
  })
  expect(paper.saveDialogs).toEqual([])
})

test('a table that is too long for a PDF still goes into a workbook', async () => {
  const { request } = await openTestShop()
  // The most rows that are accepted: 200,000 cells, twice what one PDF may hold.
  const workbook = { ...withRows(Array(50_000).fill([])), format: 'xlsx' }
  expect(await request('export:table', workbook)).toMatchObject({ saved: true })
})

test('whoever is signed in may export, and nobody else', async () => {
  const { request, signIn } = await openTestShop({ staff: { owner: 'administrator', sami: 'cashier' } })
  // Nobody is signed in yet. A cashier then shows that exporting needs no administrator.
  await expect(request('export:table', pdf)).rejects.toMatchObject({ code: expect.stringMatching(/^AUTH_/) })
  await signIn('sami')
  expect(await request('export:table', pdf)).toMatchObject({ saved: true })
})
