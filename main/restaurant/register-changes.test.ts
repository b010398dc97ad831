import { expect, test } from 'vitest'
import { onlineLines } from './online-lines.ts'
import type { SoldLine } from './register-changes.ts'

const SOUP = { productId: 'misc', quantity: 1, addition: null, productName: 'Soup' }
const PIE = { productId: 'misc', quantity: 2, addition: 'Hot', productName: 'Pie', manualAddition: 'Hot' }
const sold = (productId: string, quantity: number, ...names: string[]): SoldLine => ({
  productId,
  quantity,
  productName: `catalog's ${productId}`,
  modifiers: names.map(name => ({ name, quantity: 1 })),
})

test.each([
  ['nothing', [sold('misc', 1), sold('misc', 2, 'Hot')], []],
  ['another dish', [sold('misc', 1), sold('misc', 2, 'Hot'), sold('tea', 1)], ["+1 catalog's tea"]],
  ['more of one, by the customer’s name', [sold('misc', 1), sold('misc', 3, 'Hot')], ['+1 Pie Hot']],
  // what the customer ordered is never lost
  ['a dish that goes', [sold('misc', 2, 'Hot')], []],
] as const)('a cashier changes %s in an order', (_, lines, added) => {
  const data = { items: [SOUP, PIE], totalCents: 0, ticket: [SOUP, PIE] }
  const shown = onlineLines(data, undefined, { lines, completedAt: null }).map(
    ({ mark, quantity, productName, modifiers }) =>
      [`${mark ? '+' : ''}${quantity}`, productName, ...modifiers.map(({ name }) => name)].join(' '),
  )
  expect(shown).toEqual(['1 Soup', '2 Pie Hot', ...added])
})
