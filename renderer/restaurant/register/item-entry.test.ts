/*
 * Drives `createItemEntry` with the real look-up queue, cart and notices, while the barcode
 * look-up, the option fetch and the chooser are faked. A test taps or scans first, then answers
 * the fetches in whatever order it likes, and waits for `idle` before it reads the cart. That way
 * it can show that the cart follows the order of entry and not that of the answers.
 */
import { beforeEach, expect, test } from 'vitest'
import type { ProductModifierLink } from '#contract/modifiers.ts'
import type { SafeProductSummary } from '#contract/products.ts'
import { MAX_UNITS_ON_LINE } from '#contract/sales.ts'
import { cartLimits } from '#renderer/sales/cart/cart-limits.ts'
import { dismissNotices, noticeStore } from '#renderer/sales/cart/notices.ts'
import { registerStore } from '#renderer/sales/cart/register-store.ts'
import { createLookUpQueue } from '#renderer/sales/cart/use-look-ups.ts'
import { setDirection } from '#renderer/ui/language.ts'
import { cafeRegister } from './cafe-register-labels.ts'
import { createItemEntry } from './item-entry.ts'
import { linkTo } from './test-options.ts'

const SIZES = [linkTo('size', ['small', 'large'])]

// the entry reads no other fields
const item = (name: string, fields?: Partial<SafeProductSummary>) =>
  ({
    id: name,
    sku: name,
    name,
    sellingPrice: 10,
    taxRate: 15,
    isActive: true,
    itemKind: 'sale',
    barcodes: [],
    ...fields,
  }) as SafeProductSummary

/**
 * Gives each line as quantity, name and options, such as '1 latte large'.
 */
const cart = () =>
  registerStore
    .getState()
    .lines.map(({ quantity, name, modifiers }) =>
      [quantity, name, ...modifiers.map(({ name }) => name)].join(' '),
    )

/** The chooser answers with the `choices` in turn; undefined cancels it. */
function counter(...choices: (string | undefined)[]) {
  const { inTurn, addInTurn } = createLookUpQueue(() => {})
  // Holds the latest fetch of each item, so after a failure `answer` reaches the new request.
  const answers = new Map<string, PromiseWithResolvers<ProductModifierLink[]>>()
  const seen = { fetched: [] as string[], choosers: [] as string[] }
  const shelf = [item('tea'), item('cups', { itemKind: 'supply' }), item('old', { isActive: false })]
  // Deleting a code returns true just once, so a lost scan fails a single time and the next one
  // finds the item.
  const unanswered = new Set<string>()
  const entry = createItemEntry({
    addInTurn,
    async findByBarcode(code) {
      if (code === 'offline' || unanswered.delete(code)) throw new Error(code)
      return shelf.find(({ id }) => id === code) ?? null
    },
    fetchGroups(itemId) {
      const answer = Promise.withResolvers<ProductModifierLink[]>()
      seen.fetched.push(itemId)
      answers.set(itemId, answer)
      return answer.promise
    },
    async choose({ id }) {
      // `push` returns the new length, so the first chooser takes `choices[0]`. Past the end of
      // the list the answer is undefined, which cancels.
      const name = choices[seen.choosers.push(id) - 1]
      return name ? [{ optionId: name, name, quantity: 1, unitPrice: 2 }] : undefined
    },
    clearError() {},
  })
  return {
    seen,
    scan: entry.scan,
    tap: (...names: string[]) => {
      for (const name of names) entry.tap(item(name))
    },
    // Does nothing before the item's options have been asked for, so a scanned item must be looked
    // up first.
    answer: (itemId: string, links: ProductModifierLink[] = []) => answers.get(itemId)?.resolve(links),
    fail: (itemId: string) => answers.get(itemId)?.reject(new Error('offline')),
    /** The next scan of this code gets no answer. */
    loseScan: (code: string) => unanswered.add(code),
    // Queues a last entry, which gets its turn once those before it are done.
    idle: () => new Promise<void>(resolve => inTurn(resolve)),
  }
}

// The stores are shared by all tests here, so lines and notices would otherwise carry over.
beforeEach(() => {
  setDirection('ltr')
  registerStore.getState().clearCart()
  dismissNotices()
})

const notices = () => noticeStore.getState().notices.map(({ text, about }) => `${text.en} ${about}`)

// Tea is answered first, yet latte leads the cart. Six entries make three fetches, as repeats
// share the cached one, and cake opens no chooser because its only group leaves nothing to choose.
test('quick taps and scans all count, in their order, and ask for an item’s options once', async () => {
  const { seen, tap, scan, answer, idle } = counter('large', 'small')
  tap('latte', 'cake', 'tea', 'cake', 'latte')
  scan('tea')
  answer('tea')
  answer('cake', [linkTo('sold out', ['-cream'])])
  answer('latte', SIZES)
  await idle()
  expect(cart()).toEqual(['1 latte large', '2 cake', '2 tea', '1 latte small'])
  expect(seen).toEqual({ fetched: ['latte', 'cake', 'tea'], choosers: ['latte', 'latte'] })
})

// The second and fourth taps were entered before the cancel and are dropped with it. The later tap
// comes after it and gets the chooser's second answer, 'small', from options already cached.
test('one Cancel ends the waiting taps on that item, but no others and no later ones', async () => {
  const { seen, tap, answer, idle } = counter(undefined, 'small')
  tap('latte', 'latte', 'tea', 'latte')
  answer('latte', SIZES)
  answer('tea')
  await idle()
  expect([cart(), seen.choosers]).toEqual([['1 tea'], ['latte']])
  tap('latte')
  await idle()
  expect(cart()).toEqual(['1 tea', '1 latte small'])
})

test('an item whose options can’t be loaded is refused by name, and the next tap asks again', async () => {
  const { tap, answer, fail, idle } = counter('large')
  tap('latte', 'tea')
  fail('latte')
  answer('tea')
  await idle()
  expect(cart()).toEqual(['1 tea'])
  expect(notices()).toEqual([`${cafeRegister.optionsFailed.en} latte`])

  // `clearError` does nothing in this setup, so the notice has to go without it.
  tap('latte')
  answer('latte', SIZES)
  await idle()
  expect([cart(), notices()]).toEqual([['1 tea', '1 latte large'], []])
})

test('a tap doesn’t take a line past its limit', async () => {
  const { tap, answer, idle } = counter()
  registerStore.getState().addProduct(item('tea'))
  // One below the limit: the first tap fills the line and the second is refused with a notice.
  registerStore.getState().setQuantity('tea', MAX_UNITS_ON_LINE - 1)
  tap('tea', 'tea')
  answer('tea')
  await idle()
  expect([cart(), notices()]).toEqual([[`${MAX_UNITS_ON_LINE} tea`], [`${cartLimits.quantity.en} tea`]])
})

test.each([
  ['cups', 'No sale item has this barcode: cups'],
  ['old', 'No sale item has this barcode: old'],
  ['unknown', 'No sale item has this barcode: unknown'],
  ['offline', 'Barcode lookup failed offline'],
])('the scan of "%s" is refused, and stays so while the next item is scanned', async (code, message) => {
  const { scan, answer, idle } = counter()
  scan(code)
  scan('tea')
  // Tea still waits for its options here, so the notice is seen to come before the next item is
  // done. The wait also lets tea's fetch begin, without which `answer` would have no effect.
  await expect.poll(() => notices()).toEqual([message])
  answer('tea')
  await idle()
  expect([cart(), notices()]).toEqual([['1 tea'], [message]])
})

// Both scans were entered before the first one was refused, so the second can't be the cashier's
// reply to the notice. Only the third scan, made after it, clears it.
test('of two equal items, the one whose scan got no answer stays in sight until it is scanned again', async () => {
  const { tap, scan, loseScan, answer, idle } = counter()
  tap('tea')
  answer('tea')
  loseScan('tea')
  scan('tea')
  scan('tea')
  await idle()
  expect([cart(), notices()]).toEqual([['2 tea'], [`${cafeRegister.lookUpFailed.en} tea`]])
  scan('tea')
  await idle()
  expect([cart(), notices()]).toEqual([['3 tea'], []])
})
