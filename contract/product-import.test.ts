/*
 * Checks what an import must bring and where a refusal points. An empty list of rows counts as no
 * rows, but one row without cells is enough, and two columns may fill the same field.
 */
import { expect, test } from 'vitest'
import { firstBreach } from './first-breach.ts'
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

// Only the start of the message is compared: the path, with the row's index counted from 0 or the
// header of the column.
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
