/*
 * Pins down how the customer schemas treat fields that are absent, emptied, padded with spaces or
 * malformed. The accepted cases run through the change schema, also with its own output as input;
 * the refused ones run through the schema for new customers, with `firstBreach` turning the first
 * issue into one comparable line.
 */
import { expect, test } from 'vitest'
import { createCustomerInputSchema, updateCustomerInputSchema } from './customers.ts'
import { firstBreach } from './first-breach.ts'

// `toStrictEqual` tells an absent key from one that is present but undefined. A default in the
// change schema would show up here as `creditLimit: 0`, and a change of the name alone would then
// carry a new credit limit with it.
test('an absent field stays absent in a change and takes its default in a new customer', () => {
  expect(createCustomerInputSchema.parse({ name: 'Noor' })).toStrictEqual({ name: 'Noor', creditLimit: 0 })
  expect(updateCustomerInputSchema.parse({ customerId: 'c1' })).toStrictEqual({ customerId: 'c1' })
})

// The expected values follow the order VAT number, building number, postal code, CR number.
// Emptied numbers become null while the CR number, an ordinary optional text, stays an empty
// string; surrounding spaces and line breaks are trimmed off all four.
test.each([
  [{ vatNumber: '', buildingNumber: '', postalCode: '', crNumber: '' }, [null, null, null, '']],
  [{ vatNumber: null, buildingNumber: null, postalCode: null, crNumber: null }, [null, null, null, null]],
  [
    { vatNumber: ' 300000000000003\n', buildingNumber: ' 1234', postalCode: '12345 ', crNumber: ' 7 ' },
    ['300000000000003', '1234', '12345', '7'],
  ],
])(
  'buyer details %j pass, also a second time',
  (details, [vatNumber, buildingNumber, postalCode, crNumber]) => {
    const change = updateCustomerInputSchema.parse({ customerId: 'c1', ...details })
    expect(change).toEqual({ customerId: 'c1', vatNumber, buildingNumber, postalCode, crNumber })
    // The output must be valid input and come out the same, because a payload may pass the schema
    // more than once, in both halves. That is why null has to be accepted as well as produced.
    expect(updateCustomerInputSchema.parse(change)).toEqual(change)
  },
)

/**
 * Written out in full instead of taken from the message table, so that a changed wording fails
 * here.
 */
const refusals = {
  vatNumber: 'VAT number must be 15 digits starting and ending with 3',
  buildingNumber: 'Building number must be 4 digits',
  postalCode: 'Postal code must be 5 digits',
}
// Each case breaks one rule: spaces alone, 14 digits where 15 are needed, a first digit other than
// 3, too few or too many digits. The Arabic-Indic digits are refused because the pattern asks for
// 0 to 9 literally.
test.each([
  ['vatNumber', '   '],
  ['vatNumber', '30000000000003'],
  ['vatNumber', '200000000000003'],
  ['buildingNumber', ' '],
  ['buildingNumber', '123'],
  ['buildingNumber', '١٢٣٤'],
  ['postalCode', '1234'],
  ['postalCode', '123456'],
] as const)('%s %j is refused', (field, text) => {
  const input = { name: 'Noor', [field]: text }
  // The name is valid, so the field under test gives the first issue, and its path comes before
  // the message.
  expect(firstBreach(createCustomerInputSchema, input)).toBe(`${field}: ${refusals[field]}`)
})
