/*
 * Checks the rules for a single import row, without other rows or a database. Each case overwrites
 * some cells of one good row and runs both steps, finding and summing up. The first table pins the
 * status and the English messages in their order, the second the first Arabic label.
 */
import { expect, test } from 'vitest'
import type { ProductImportFieldValues } from '#contract/product-import.ts'
import { checkedRow, findingsOf } from './check-row.ts'

const validate = (values: ProductImportFieldValues) => checkedRow(values, 2, findingsOf(values))
/**
 * Valid by itself, so whatever a case reports comes from the cells it overwrites.
 */
const tea = { sku: 'TEA', name: 'Tea', unit: 'pc', purchasePrice: '4', sellingPrice: '5.50' }

// An error outranks a warning: without a selling price the row is an error, yet it keeps the price
// warning too, since a blank cell counts as 0, which is below 4.
test.each([
  [{}, 'valid', ['Ready to import']],
  [{ purchasePrice: '10', sellingPrice: '8' }, 'warning', ['Selling price is below purchase price']],
  [{ purchasePrice: '8.70', sellingPrice: '8.6957' }, 'valid', ['Ready to import']],
  [
    { unit: ' ', sellingPrice: undefined },
    'error',
    [
      'Missing required field: unit',
      'Missing required field: sellingPrice',
      'Selling price is below purchase price',
    ],
  ],
  [{ purchasePrice: '1,50' }, 'error', ['Invalid purchase price']],
  [{ sellingPrice: '٥٫٥' }, 'error', ['Invalid selling price']],
  [{ sellingPrice: '1e9' }, 'error', ['Invalid selling price']],
  [{ barcode: ' 629-1 | ABC |', maxStock: ' ', minStock: '5' }, 'valid', ['Ready to import']],
  [{ barcode: '6291|AB' }, 'error', ['Invalid barcode format']],
  [{ barcode: '62 91' }, 'error', ['Invalid barcode format']],
  [
    { barcode: '6,28E+12' },
    'error',
    ['6,28E+12 is a shortened number: enter it in full and save the file as .xlsx', 'Invalid barcode format'],
  ],
  [{ nameAr: '#N/A' }, 'error', ['Invalid nameAr: the cell shows an error']],
  [{ minStock: '1000001' }, 'error', ['Invalid minimum stock: use a whole number from 0 to 1,000,000']],
  [{ maxStock: 'many' }, 'error', ['Invalid maximum stock: use a whole number from 0 to 1,000,000']],
  [{ nameAr: 'ش'.repeat(201) }, 'error', ['Invalid Arabic name: use at most 200 characters']],
])('a row with %j is %s', (cells, status, messages) => {
  const values = { ...tea, ...cells }
  const { labels, ...row } = validate(values)
  expect(row).toEqual({ rowNumber: 2, values, status, messages })
  // The labels must give the same messages in the same order.
  expect(labels.map(({ en }) => en)).toEqual(messages)
})

// U+2068 and U+2069 isolate the Latin field name, so that it can't disturb the order of the Arabic
// text around it.
test.each([
  [{}, 'جاهز للاستيراد'],
  [{ unit: '' }, 'حقل مطلوب ناقص: \u2068unit\u2069'],
  [{ nameAr: '#N/A' }, '\u2068nameAr\u2069: تعرض الخلية خطأ'],
  [{ name: 'x'.repeat(201) }, 'الاسم: الحد الأقصى 200 حرف'],
])('what is said of a row with %j in Arabic', (cells, arabic) =>
  expect(validate({ ...tea, ...cells }).labels[0]?.ar).toBe(arabic),
)
