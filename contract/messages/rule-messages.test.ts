/*
 * Parses values that break a rule of the input schemas and compares the first issue's message with
 * the English text from the shop's own messages. Those messages reach zod through a global
 * setting, so rule-messages.ts must have run before the schemas parse.
 */
import { expect, test } from 'vitest'
import { createAssetInputSchema } from '../accounting-assets.ts'
import { createCategoryInputSchema } from '../catalog.ts'
import { completeSaleInputSchema } from '../sales.ts'
import { schemaLabel } from './schema-texts.ts'

const sale = completeSaleInputSchema.shape
const line = { productId: 'tea', quantity: 1, unitPrice: 1 }

test.each([
  [sale.notes, 'x'.repeat(501), 'A text is too long: it may have at most 500 characters.'],
  [
    createCategoryInputSchema.shape.code,
    '',
    'A text is missing or too short: it needs 1 or more characters.',
  ],
  [
    createCategoryInputSchema.shape.code,
    'شاي',
    'A text has characters or a form that its field does not take.',
  ],
  [sale.saleDiscount, 1e9, 'A number is too large: it may be at most 999,999,999.99.'],
  [sale.saleDiscount, -1, 'A number is too small: it must be at least 0.'],
  [createAssetInputSchema.shape.cost, 0, 'A number is too small: it must be above 0.'],
  [sale.lines, [{ ...line, quantity: 1.5 }], 'A number must be whole, without a fraction.'],
  [sale.lines, Array(501).fill(line), 'A list is too long: it may have at most 500 entries.'],
  [sale.lines, [], 'A list is too short: it needs 1 or more entries.'],
])(
  'a broken rule without a message of its own says what is wrong, in both languages',
  (schema, value, message) => {
    expect(schema.safeParse(value).error?.issues[0]?.message).toBe(message)
    // schemaLabel falls back to the given text for both languages, so finding Arabic script proves
    // that schemaText stored a record for this message.
    expect(schemaLabel(message).ar).toMatch(/\p{Script=Arabic}/u)
  },
)
