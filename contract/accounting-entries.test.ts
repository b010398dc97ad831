/*
 * Checks the two input schemas of journal entries that other modules can import. One table runs
 * attachment data through firstBreach and compares the first complaint, or its absence. The other
 * test parses a whole entry, because trimming shows only in the parsed result.
 */
import { expect, test } from 'vitest'
import { attachmentInputSchema, manualEntryInputSchema } from './accounting-entries.ts'
import { firstBreach } from './first-breach.ts'

test.each([
  ['iVBORw==', undefined],
  // as large as a file may be
  ['A'.repeat(7_200_000), undefined],
  ['iVBO\nRw==', /^dataBase64: A text has characters/],
  ['iVBORw===', /^dataBase64: A text has characters/],
  ['iVBORw==\n', /^dataBase64: A text has characters/],
  ['Rw=', /^dataBase64: A text is missing/],
])('attached data %#', (dataBase64, breach) => {
  const found = firstBreach(attachmentInputSchema, { fileName: 'a.webp', mimeType: 'image/webp', dataBase64 })
  if (breach) expect(found).toMatch(breach)
  else expect(found).toBeUndefined()
})

// One line serves twice because an entry needs two. Zero on both sides passes, as the schema
// doesn't compare amounts.
test('the description of an entry is trimmed, the memo of a line stays as written', () => {
  const line = { accountId: '110', debit: 0, credit: 0, memo: ' rent ' }
  const entry = { date: '2026-03-01', description: ' Rent ', lines: [line, line] }
  expect(manualEntryInputSchema.parse(entry)).toEqual({ ...entry, description: 'Rent' })
})
