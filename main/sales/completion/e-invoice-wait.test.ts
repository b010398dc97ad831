/*
 * Checks how long the answer to a sale waits for e-invoicing, which starts once the sale is
 * committed. The register's e-invoicing hangs on a promise that the test holds, and time moves
 * only through the test clock. An answer can therefore come only from the kind of invoice, the
 * time limit or a failure, and each test leaves just one of these possible.
 */
import { setImmediate } from 'node:timers/promises'
import { expect, test } from 'vitest'
import { getDiagnostics } from '#main/runtime/index.ts'
import { testClock } from '#main/testing/test-clock.ts'
import { sell } from '#main/testing/test-sale.ts'
import { addCustomer, BUYER_VAT_NUMBER, openTestRegister } from '../test-register.ts'

/** A register whose e-invoicing ends only when the test says so. The clock stands still meanwhile. */
async function registerWithSlowEInvoicing() {
  const processing = Promise.withResolvers<void>()
  const handedOver = Promise.withResolvers<string>()
  const shop = await openTestRegister({
    // `handedOver` resolves only if a new transaction can begin, so awaiting it also proves that
    // the sale was committed.
    processSaleForZatca(saleId) {
      // would throw inside the sale's transaction
      shop.db.transaction(() => handedOver.resolve(saleId))
      return processing.promise
    },
  })
  const customerId = await addCustomer(shop, { vatNumber: BUYER_VAT_NUMBER })
  // The VAT number is needed because a standard invoice is refused without a valid one.
  const sellAs = (kindOverride: 'standard' | 'simplified') =>
    sell(shop, [{ productId: shop.tea }], { customerId, kindOverride })
  return { sellAs, processing, handedOver: handedOver.promise }
}

test('a simplified invoice is handed over after its commit, and answered without waiting', async () => {
  using _clock = testClock()
  const { sellAs, handedOver } = await registerWithSlowEInvoicing()
  // `processing` is still pending here, so an answer that waited for it would never come.
  expect((await sellAs('simplified')).id).toBe(await handedOver)
})

test('a standard invoice waits for e-invoicing, but no longer than 15 seconds', async () => {
  using clock = testClock()
  const { sellAs, handedOver } = await registerWithSlowEInvoicing()
  const answer = sellAs('standard')
  // The clock may move only once the hand-over has happened; otherwise time would pass before the
  // wait has begun.
  await handedOver
  await clock.advance(14_999)
  // A real turn of the event loop gives a ready answer the chance to win the race.
  expect(await Promise.race([answer, setImmediate('still waiting')])).toBe('still waiting')
  await clock.advance(1)
  expect((await answer).status).toBe('completed')
})

test('when e-invoicing fails, the sale is answered at once and the failure is logged', async () => {
  using _clock = testClock()
  const { sellAs, handedOver, processing } = await registerWithSlowEInvoicing()
  const answer = sellAs('standard')
  await handedOver
  // No time has passed, so it is the rejection that ends the wait, not the limit.
  processing.reject(new Error('No signing key'))
  expect((await answer).status).toBe('completed')
  expect(getDiagnostics()).toContainEqual(
    expect.objectContaining({ scope: 'sales.e-invoice', message: 'No signing key' }),
  )
})
