/*
 * Drives the export channel with a scripted save dialog and compares the proposed name, the filter
 * and the file on disk.
 */
import { readdirSync, readFileSync } from 'node:fs'
import { join } from 'node:path'
import { expect, test } from 'vitest'
import { tableExportChannels } from '#contract/table-export.ts'
import { openTestShop } from '#main/testing/test-shop.ts'

const dataBase64 = Buffer.from('محتوى').toString('base64')

// Slashes, colons and pipes become hyphens. The 100-character cut applies to the name before the
// extension, so that survives whole and keeps its case. In the last row "x|y" is no extension,
// because a pipe isn't a letter or digit, so the dialog gets no filter.
test.each([
  ['products-export.xlsx', 'products-export.xlsx', 'xlsx'],
  ['../../فاتورة: 1.PDF', '..-..-فاتورة- 1.PDF', 'PDF'],
  [`${'a'.repeat(200)}.json`, `${'a'.repeat(100)}.json`, 'json'],
  ['C:\\notes.x|y', 'C--notes.x-y', undefined],
])('the download "%s" is proposed as a plain name, and saved', async (fileName, proposed, extension) => {
  const { request, paper } = await openTestShop()
  const filePath = join(paper.folder, proposed)
  expect(await request('export:file', { fileName, dataBase64 })).toEqual({ filePath })
  expect(paper.saveDialogs.map(asked => [asked.proposed, asked.filter?.extension])).toEqual([
    [proposed, extension],
  ])
  // Reading the Arabic text back shows that the base64 was decoded to its UTF-8 bytes.
  expect(readFileSync(filePath, 'utf8')).toBe('محتوى')
})

test('a cancelled download writes nothing', async () => {
  const { request, paper } = await openTestShop()
  paper.script.chooseFile = () => null
  expect(await request('export:file', { fileName: 'a.csv', dataBase64 })).toEqual({ filePath: null })
  expect(readdirSync(paper.folder)).toEqual([])
})

test("a browser can't open a dialog on the server", () => {
  expect(tableExportChannels.exportFile.browsers).toBe('closed')
})
