/*
 * Checks which fields `changedFields` returns for a form. The table covers a single edit with
 * nothing sent before, and the last test covers values sent earlier.
 */
import { expect, test } from 'vitest'
import { changedFields } from './changed-fields.ts'

interface Form {
  readonly name: string
  readonly limit: number | null
  readonly codes: readonly string[]
  readonly kind: string
  readonly number?: string
}
const opened: Form = { name: 'Milk', limit: null, codes: ['1'], kind: 'none', number: undefined }

// Each row has a title, the edits laid over `opened`, and the expected changes. In the last row
// `kind` is unedited but goes along with `number`, its partner in the group.
test.each<[string, Partial<Form>, Partial<Form>]>([
  ['nothing', {}, {}],
  ['a space at the end', { name: 'Milk ' }, {}],
  ['a list that was made anew', { codes: ['1'] }, {}],
  ['a text', { name: 'Whole milk' }, { name: 'Whole milk' }],
  ['an emptied text', { name: '' }, { name: '' }],
  ['a list', { codes: ['1', '2'] }, { codes: ['1', '2'] }],
  ['zero in place of nothing', { limit: 0 }, { limit: 0 }],
  ['what is no number, for the request to refuse', { limit: Number.NaN }, { limit: Number.NaN }],
  ['one of a group', { number: '310' }, { kind: 'none', number: '310' }],
])('%s', (_, entries, changes) => {
  expect(changedFields(opened, [], { ...opened, ...entries }, [['kind', 'number']])).toStrictEqual(changes)
})

test('what was sent and then put back is a change, and what was sent unchanged is none', () => {
  const sent = [{ ...opened, name: 'Whole milk' }, opened]
  // The name equals the opened one but differs from the sent 'Whole milk', so it must go out
  // again.
  expect(changedFields(opened, sent, opened)).toStrictEqual({ name: 'Milk' })
})
