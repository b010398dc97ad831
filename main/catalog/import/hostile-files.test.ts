import { CFB, utils, write } from '@e965/xlsx'
import { expect, test } from 'vitest'
import { fileMessages } from '#contract/messages/file-messages.ts'
import { openTestShop } from '#main/testing/test-shop.ts'
import { isNumber } from './cells.ts'
import { inOneLine } from './csv.ts'
import { ImportProcess } from './import-process.ts'
import { parseSpreadsheet } from './parse-spreadsheet.ts'

const fileOf = (fileName: string, content: Buffer | string) => ({
  fileName,
  mimeType: 'application/octet-stream',
  dataBase64: Buffer.from(content).toString('base64'),
})

/** A workbook with the header "name", and the given XML put into it. */
function workbook({ rows = '', afterRows = '', sharedText = '' }): Buffer {
  const plain = utils.book_new(utils.aoa_to_sheet([['name']]))
  const zip = CFB.read(write(plain, { type: 'buffer', bookSST: true }), { type: 'buffer' })
  const replace = (path: string, tag: string, xml: string) =>
    CFB.utils.cfb_add(zip, path, Buffer.from(String(CFB.find(zip, path).content).replace(tag, xml)))
  replace('/xl/worksheets/sheet1.xml', '</sheetData>', `${rows}</sheetData>${afterRows}`)
  replace('/xl/sharedStrings.xml', '</sst>', `<si><t>${sharedText}</t></si></sst>`)
  return CFB.write(zip, { type: 'buffer', fileType: 'zip', compression: true })
}
const SHARED_TEXT_ROW = '<row><c t="s"><v>1</v></c></row>'
/** The reader makes a cell for every address that a link covers. */
const links = (range: string, count = 1) =>
  `<hyperlinks>${`<hyperlink ref="${range}" location="A1"/>`.repeat(count)}</hyperlinks>`

function zipBomb(): Buffer {
  const zip = workbook({})
  zip.writeUInt32LE(2_000_000_000, zip.lastIndexOf('PK\x01\x02') + 24) // the last entry's unpacked size
  return zip
}

test.each([
  ['shared.xlsx', workbook({ rows: SHARED_TEXT_ROW, sharedText: 'x'.repeat(32_768) }), 'cellTooLong'],
  ['far-row.xlsx', workbook({ rows: '<row r="2000000000"><c><v>1</v></c></row>' }), 'tooManyRows'],
  ['far-column.xlsx', workbook({ rows: '<row><c r="XFD2"><v>1</v></c></row>' }), 'tooManyColumns'],
  ['bomb.xlsx', zipBomb(), 'unpacksTooLarge'],
  ['long-cell.csv', `sku\n${'1'.repeat(32_768)}`, 'cellTooLong'],
  ['far-column.csv', `sku\n${','.repeat(500)}x`, 'tooManyColumns'],
  ['many-rows.csv', `sku${'\na'.repeat(1_000_001)}`, 'tooManyRows'],
] as const)('%s is refused', (name, content, message) => {
  expect(() => parseSpreadsheet(fileOf(name, content))).toThrow(fileMessages[message].en)
})

test('blank columns beyond the limit and a long text that is not imported are accepted', () => {
  const { rows } = parseSpreadsheet(fileOf('a.csv', `sku,html\nA,${'x'.repeat(32_767)}${','.repeat(16_382)}`))
  expect(rows).toHaveLength(1)
})

test('a long text that all rows share is an error, and is cut in the answer', async () => {
  const bytes = workbook({ rows: SHARED_TEXT_ROW.repeat(2), sharedText: 'x'.repeat(30_000) })
  const { request } = await openTestShop()
  const { rows } = await request('products:import-preview', fileOf('a.xlsx', bytes))
  expect(rows[0]?.messages).toEqual(['Invalid name: the cell has more than 2,000 characters'])
  expect(rows[0]?.values.name).toHaveLength(2001)
})

test('a formula without a stored result is blank, not a price of 0', () => {
  const bytes = workbook({ rows: '<row><c><f>2*3</f></c><c><v>1</v></c></row>' })
  expect(parseSpreadsheet(fileOf('a.xlsx', bytes)).rows).toEqual([['', '1']])
})

/** An .xls file with a stream whose chain of sectors is a circle. It aborts a process that reads it in a thread. */
function endlessWorkbook(): Buffer {
  const file = CFB.utils.cfb_new()
  CFB.utils.cfb_add(file, '/Workbook', Buffer.alloc(5000))
  const bytes: Buffer = CFB.write(file, { type: 'buffer' })
  const start = bytes.indexOf('Workbook', 0, 'utf16le') + 116
  const first = bytes.readInt32LE(start)
  bytes.writeInt32LE(first + 1, start)
  bytes.writeInt32LE(first, 512 + 4 * (first + 2))
  return bytes
}

test.concurrent.each([
  [
    'a link over all cells',
    workbook({ afterRows: links('A1:XFD1048576') }),
    50_000,
    'fileNeedsTooMuchMemory',
  ],
  ['an endless stream', endlessWorkbook(), 50_000, 'fileNeedsTooMuchMemory'],
  ['many links over the same cells', workbook({ afterRows: links('A1:Z1000', 50_000) }), 300, 'fileTooSlow'],
] as const)(
  'the process that reads %s is ended, and the file refused',
  async (_, bytes, deadlineMs, message) => {
    await using sheet = new ImportProcess({ memoryMb: 300, deadlineMs })
    await expect(sheet.open(fileOf('a.xlsx', bytes))).rejects.toMatchObject({
      code: 'VALIDATION_FAILED',
      message: fileMessages[message].en,
    })
  },
)

test('long runs of digits and blanks are read in one pass', () => {
  const start = process.threadCpuUsage()
  expect(isNumber(`${'1'.repeat(300_000)}x`)).toBe(false)
  expect(inOneLine(`a${' '.repeat(300_000)}b \n c`)).toHaveLength(300_004)
  expect(process.threadCpuUsage(start).user / 1000).toBeLessThan(2000) // a pattern that backtracks takes a minute
})
