import { expect, test } from 'vitest'
import { firstBreach } from './first-breach.ts'
import { rowMessageLabel } from './messages/product-import-messages.ts'
import { productImportExecuteInputSchema } from './product-import.ts'

const file = { fileName: 'a.csv', mimeType: 'text/csv', dataBase64: 'YQ==' }

test.each([
  [{}, 'Import requires mapped rows or a source file.'],
  [{ rows: [] }, 'Import requires mapped rows or a source file.'],
  [{ rows: [], file }, undefined],
  [{ rows: [{}] }, undefined],
  [{ file, mapping: { Code: 'sku', 'Second code': 'sku' } }, undefined],
])('import of %j', (input, refusal) => {
  expect(firstBreach(productImportExecuteInputSchema, input)).toBe(refusal)
})

test.each([
  [{ rows: [{ sku: 5 }] }, 'rows: 0: sku: '],
  [{ file, mapping: { Price: 'price' } }, 'mapping: Price: '],
])('import of %j is refused where it is wrong', (input, place) => {
  expect(firstBreach(productImportExecuteInputSchema, input)).toContain(place)
})

test('cells keep their spaces, and cells of no known field are dropped', () => {
  const { rows } = productImportExecuteInputSchema.parse({ rows: [{ sku: ' A ', colour: 'red' }] })
  expect(rows).toEqual([{ sku: ' A ' }])
})

test.each([
  ['Ready to import', 'جاهز للاستيراد'],
  ['Missing required field: unit', 'حقل مطلوب ناقص: \u2068unit\u2069'],
  ['Invalid nameAr: the cell shows an error', '\u2068nameAr\u2069: تعرض الخلية خطأ'],
  ['Invalid name: use at most 200 characters', 'الاسم: الحد الأقصى 200 حرف'],
  ['That SKU is already in use.', 'رمز المنتج مستخدم لمنتج آخر.'],
  ['disk I/O error', 'disk I/O error'],
])('of a row, "%s" in Arabic', (message, arabic) => expect(rowMessageLabel(message).ar).toBe(arabic))
