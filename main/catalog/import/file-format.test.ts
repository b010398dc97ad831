/*
 * Runs product files through the import's readers and back from its writers, mostly with small
 * files built in memory. The cases follow a file's path: bytes become text or a workbook, then
 * headers and rows, and `rowMapper` turns the rows into field values by the suggested mapping.
 * They also pin which files are refused, and that written files read back unchanged.
 */
import { CFB, read, utils, write } from '@e965/xlsx'
import { expect, test } from 'vitest'
import { rowMapper, suggestColumnMapping } from './column-mapping.ts'
import { parseCsvText, serializeCsv } from './csv.ts'
import { parseSpreadsheet } from './parse-spreadsheet.ts'
import { parseWorkbook } from './workbook.ts'
import { writeProductFile } from './write-product-file.ts'

// `toEqual` would fail on an extra `hasDecimalCommas: true`, so these cases also pin that a file
// separated by commas isn't marked that way.
test.each([
  ['a byte-order mark, blank lines, either line end', '\uFEFF\n\nsku,name\r\n\n A , B \r\n,\n', [['A', 'B']]],
  ['a comma and doubled quotes inside quotes', 'sku,name\nA,"5"" pipe, long"', [['A', '5" pipe, long']]],
  ['quotes in the middle of a cell', 'sku,name\nA,x"y,z"', [['A', 'xy,z']]],
  ['a line break inside quotes, which ends the row all the same', 'sku,name\nA,"x\ny"', [['A', 'x'], ['y']]],
  ['short and long rows', 'sku,name\nA\nB,C,D', [['A'], ['B', 'C', 'D']]],
])('CSV with %s', (_, text, rows) => {
  expect(parseCsvText(text)).toEqual({ headers: ['sku', 'name'], rows })
})

const workbookOf = (lines: string[][]): Buffer =>
  write(utils.book_new(utils.aoa_to_sheet(lines)), { type: 'buffer', bookType: 'xlsx' })

const LINES = ['sku;name;price', 'A;شاي، أخضر;12,50', 'B;"Tea; 3,5 ""g""";4', ';Cup;1']
/**
 * Leaves the semicolon in "Tea; 3,5" alone: it belongs to the name and is the only one followed by
 * a space.
 */
const inTabs = LINES.join('\r\n').replaceAll(/;(?! )/g, '\t')
/**
 * Node can decode Windows-1256 but not encode it, so this inverts the decoder: each of the 256
 * bytes is decoded once and found again by its letter.
 */
const arabicBytes = new Map(
  Array.from({ length: 256 }, (_, byte) => [new TextDecoder('windows-1256').decode(Buffer.of(byte)), byte]),
)
// The rows must come out the same from every encoding. Semicolons and tabs imply decimal commas,
// so the price 12,50 becomes 12.50, while the 3,5 inside a name stays as written.
test.each([
  ['semicolons', Buffer.from(LINES.join('\n'))],
  ['a line that names the separator', Buffer.from(`\uFEFFsep=;\r\n${LINES.join('\r\n')}`)],
  ['Windows-1256', Buffer.from(Array.from(LINES.join('\r\n'), letter => arabicBytes.get(letter) ?? 0))],
  ['UTF-16 and tabs', Buffer.from(`\uFEFF${inTabs}`, 'utf16le')],
  ['big-endian UTF-16', Buffer.from(`\uFEFF${inTabs}`, 'utf16le').swap16()],
  ['UTF-16 without a mark', Buffer.from(inTabs, 'utf16le')],
  ['big-endian UTF-16 without a mark', Buffer.from(inTabs, 'utf16le').swap16()],
])('a CSV file with %s is read', (_, bytes) => {
  const dataBase64 = bytes.toString('base64')
  const file = parseSpreadsheet({ fileName: 'a.csv', mimeType: 'text/csv', dataBase64 })
  const toValues = rowMapper(file, suggestColumnMapping(file.headers))
  expect(file.rows.map(toValues)).toEqual([
    { sku: 'A', name: 'شاي، أخضر', sellingPrice: '12.50' },
    { sku: 'B', name: 'Tea; 3,5 "g"', sellingPrice: '4' },
    { sku: '', name: 'Cup', sellingPrice: '1' },
  ])
})

// Each case gives another cell of the column, the text to read and the result. Beside 12,50 the
// comma is the decimal mark, so 2,375 is 2.375; beside 12.50 it groups thousands, so the same text
// is 2375. Where the column shows nothing, the point is taken as the decimal mark.
test.each([
  ['12,50', '2,375', '2.375'],
  ['1.250,00', '2.375', '2375'],
  ['-1.250.000', '2,375', '2.375'],
  ['12.50', '2,375', '2375'],
  ['1,250,000', '2.375', '2.375'],
  // these show nothing
  ['12', '2,375', '2375'],
  ['8,250', '2.375', '2.375'],
  ['ask, please', '2,375', '2375'],
  ['١٢٫٥٠', '2,375', '2375'],
  // an Arabic separator doesn't contradict them
  ['12,50\n١٢٫٥٠', '2,375', '2.375'],
])('beside %s in its column, %s is read as %s', (other, text, read) => {
  // The cost column has marks of its own and must give 1.5 in every case, since each column is
  // judged separately.
  const file = parseCsvText(`price;cost;stock\n${text};1,5;${text}\n${other};1.5;${other}\n;7,5;`)
  const [values] = file.rows.map(rowMapper(file, suggestColumnMapping(file.headers)))
  expect(values).toEqual({ sellingPrice: read, purchasePrice: '1.5', initialStock: read })
})

const COLUMNS = ['sku', 'name', 'unit', 'purchasePrice', 'sellingPrice']
test.each([
  ['a title', [['Price list 2026']]],
  ['a title, a blank line and a date', [['قائمة الأسعار'], [], ['Date', '2026-05-01']]],
])('the headers are found below %s', (_, above) => {
  const lines = [...above, COLUMNS, ['A', 'Tea', 'pc', '1', '2'], ['B']]
  // Pads every line to five cells, as spreadsheet programs do, so a title stands beside blank
  // cells and a blank line consists of separators.
  const text = lines.map(cells => COLUMNS.map((_, index) => cells[index] ?? '').join(';')).join('\n')
  for (const file of [parseWorkbook(workbookOf(lines)), parseCsvText(text)])
    expect(file).toMatchObject({
      headers: COLUMNS,
      rows: [['A', 'Tea', 'pc', '1', '2'], expect.arrayContaining(['B'])],
    })
})

// The blank header must stay in the list, because `rowMapper` finds a cell by the position of its
// header.
test('a column without a header is no title', () => {
  expect(parseCsvText('sku,name,,cost,price\nA,Tea,pc,1,2').headers).toEqual([
    'sku',
    'name',
    '',
    'cost',
    'price',
  ])
})

// The marks would keep a header from being recognised and a code from matching. In a name they
// stay, being part of how the text is displayed.
test('invisible direction marks are no part of a code or a number', () => {
  const file = parseCsvText(
    '\u200fsku,name,barcode,price\n\u200eA\u200f,شاي (XL)\u200f,\u202a6281\u202c,\u200e2.5',
  )
  expect(file.rows.map(rowMapper(file, suggestColumnMapping(file.headers)))).toEqual([
    { sku: 'A', name: 'شاي (XL)\u200f', barcode: '6281', sellingPrice: '2.5' },
  ])
})

// Quoted parts of the header line don't count when the separator is chosen: the three semicolons
// in the name would otherwise beat the two commas.
test('a file with commas keeps its semicolons and tabs', () => {
  const { headers, rows } = parseCsvText('sku,"name; long; short; other",price\nA,x;y\tz,"1,5"')
  expect([headers, ...rows]).toEqual([
    ['sku', 'name; long; short; other', 'price'],
    ['A', 'x;y\tz', '1,5'],
  ])
})

// A leading sign gets an apostrophe unless the cell is a plain number such as -5. Reading takes
// off exactly one, so '=1+1 has to be written with two; 'quoted has no sign after its apostrophe
// and stays as it is.
test('texts survive a CSV round trip, and are never run as formulas', () => {
  const cells = ['=1+1', '+A1', '-x', '@cmd', "'=1+1", "'quoted", '-5', '+3.5', 'a "b", c', '5-3']
  const headers = [...'abcdefghij']
  const text = serializeCsv([headers, cells])
  expect(text).toBe(`${headers}\n'=1+1,'+A1,'-x,'@cmd,''=1+1,'quoted,-5,+3.5,"a ""b"", c",5-3`)
  expect(parseCsvText(text).rows).toEqual([cells])
})

// Number formats are ignored: 15 shown as 15.00 gives 15, and a day gives its serial number. Blank
// rows are dropped, a missing header becomes a blank one, and just the first sheet is read.
test.each(['xlsx', 'biff8'] as const)('a workbook of the kind %s gives stored values as texts', bookType => {
  const sheet = utils.aoa_to_sheet([
    [],
    [' sku ', null, 'price', 'active', 'day', 'sum'],
    ['A', null, { t: 'n', v: 15, z: '0.00' }, true, { t: 'n', v: 45000, z: 'yyyy-mm-dd' }, { t: 'e', v: 42 }],
    [null, ' '],
    ['B', 'x', 6291000123456],
  ])
  const workbook = utils.book_new(sheet, 'First')
  utils.book_append_sheet(workbook, utils.aoa_to_sheet([['other']]), 'Second')
  expect(parseWorkbook(write(workbook, { type: 'buffer', bookType }))).toEqual({
    headers: ['sku', '', 'price', 'active', 'day', 'sum'],
    rows: [
      ['A', '', '15', 'true', '45000', '#ERROR'],
      ['B', 'x', '6291000123456'],
    ],
  })
})

// As numbers or formulas, 007 would lose its zeros and =1+1 would be calculated. The sequence
// _x0041_ is the workbook format's escape for the letter A, so without escaping of its own the
// barcode would come back as PACKAB.
test('a written product workbook holds nothing but texts, in columns that fit them within limits', async () => {
  const headers = ['sku', 'barcode', 'description']
  const rows = [
    ['007', '6291000123456', '=1+1'],
    ['A', 'PACK_x0041_B', `two\nlines${'.'.repeat(300)}`],
  ]
  const { dataBase64 } = await writeProductFile('products', 'xlsx', headers, [rows])
  const bytes = Buffer.from(dataBase64, 'base64')
  expect(parseWorkbook(bytes)).toEqual({ headers, rows })
  // The library fills in `!cols` only when asked for styles.
  const sheet = read(bytes, { cellStyles: true }).Sheets.Products
  expect(sheet?.['!cols']?.map(({ width = 0 }) => Math.floor(width))).toEqual([8, 15, 50])
  // The format @ marks a cell as text, so that a spreadsheet program keeps 007 as it is even after
  // an edit.
  expect(sheet?.A2.z).toBe('@')
})

/**
 * An encrypted .xlsx is no ZIP archive but a compound file with these two streams. Their content
 * needn't be decryptable, since the file is to be refused.
 */
const protectedWorkbook = CFB.utils.cfb_new()
CFB.utils.cfb_add(
  protectedWorkbook,
  '/EncryptionInfo',
  Buffer.from('\x04\0\x04\0\x40\0\0\0<encryption xmlns="e"><keyData /></encryption>'),
)
CFB.utils.cfb_add(protectedWorkbook, '/EncryptedPackage', Buffer.from('secret'))

// The damaged CSV loses the last byte of its last letter. Six of its seven Arabic letters are
// still readable, so it counts as broken UTF-8 and is refused, rather than being read as
// Windows-1256 into wrong letters.
test.each([
  ['empty.csv', '\n\n', 'did not contain any headers'],
  ['damaged.csv', Buffer.from('sku\nشاي أخضر').subarray(0, -1), 'not in UTF-8'],
  ['empty.xlsx', workbookOf([]), 'did not contain any headers'],
  ['text.xlsx', 'sku,name\nA,B', 'not a readable workbook'],
  ['cut.xlsx', workbookOf([['sku']]).subarray(0, 500), 'not a readable workbook'],
  ['protected.xlsx', CFB.write(protectedWorkbook, { type: 'buffer' }), 'The workbook is protected'],
])('%s is refused', (fileName, content, message) => {
  const dataBase64 = Buffer.from(content).toString('base64')
  // A function, because each `toThrow` has to call it anew: once for the code, once for the
  // message.
  const read = () => parseSpreadsheet({ fileName, mimeType: 'application/octet-stream', dataBase64 })
  expect(read).toThrow(expect.objectContaining({ code: 'VALIDATION_FAILED' }))
  expect(read).toThrow(message)
})

// Cost and Purchase Price mean the same field, so the second is left out, as are the headers that
// aren't recognised.
test('columns are recognised by their headers, the first for each field', () => {
  expect(
    suggestColumnMapping(['Cost', 'Purchase Price', 'PRODUCT-SKU', 'الاسم', 'opening_stock', '']),
  ).toEqual({
    Cost: 'purchasePrice',
    'PRODUCT-SKU': 'sku',
    opening_stock: 'initialStock',
  })
})
