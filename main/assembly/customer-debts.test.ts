/*
 * Plays random histories of debt changes and checks that several views of a customer's debt agree.
 * The balances seen in the customer list after each step are the yardstick. The statement, the
 * aging report and the view for phones are then compared with them.
 */
import { expect, test } from 'vitest'
import { fromCents, toCents } from '#common/decimal.ts'
import { AuthDomainError } from '#contract/domain-error.ts'
import { liveViews } from '#main/remote/index.ts'
import { moneySteps } from '#main/testing/money-steps.ts'
import { pick, randomNumbers } from '#main/testing/random-numbers.ts'
import { testClock } from '#main/testing/test-clock.ts'
import { createProduct } from '#main/testing/test-product.ts'
import { openTestShop } from '#main/testing/test-shop.ts'

const CHANGES_DEBT = /account|charge|debt/

test.each([1, 2, 3])(
  'each change of a debt has its row wherever the debt is shown (history %i)',
  async seed => {
    // Each seed gives a history of its own, so a failure can be repeated by its number.
    const random = randomNumbers(seed * 7919)
    using clock = testClock()
    const shop = await openTestShop()
    const { request } = shop
    const tea = await createProduct(shop)
    await request('accounting:enable', { openingCash: 0, openingBank: 0 })
    const steps = (await moneySteps(shop, random)).filter(([name]) => CHANGES_DEBT.test(name))
    const customers = await request('customers:list', {})
    /** What each customer owed after each change. */
    const owed = new Map(customers.map(({ id }) => [id, [0]]))

    for (let number = 0; number < 80; number++) {
      // Moves time on by a second, so that no two steps share a moment.
      await clock.advance(1000)
      try {
        await pick(random, steps)[1](tea)
      } catch (refusal) {
        // A random step may break a rule of the shop, such as paying more than is owed, and be
        // refused. Any other error is a real failure.
        if (!(refusal instanceof AuthDomainError)) throw refusal
      }
      // Only a balance that differs from the last one is noted, so refused steps and those of
      // other customers add nothing.
      for (const { id, balance } of await request('customers:list', {}))
        if (balance !== owed.get(id)?.at(-1)) owed.get(id)?.push(balance)
    }

    const { parties } = await request('accounting:aging', { kind: 'customer' })
    // Skips the 0 that each list starts with, which has no row in the statement.
    for (const [id, [, ...balances]] of owed) {
      // Keeps the comparisons below from passing on a history in which hardly anything happened.
      expect(balances.length).toBeGreaterThan(10)
      const closingBalance = balances.at(-1) ?? 0
      const { entries, ...totals } = await request('customers:statement', id)
      expect(entries.map(({ balance }) => balance)).toEqual(balances)
      expect(totals).toMatchObject({ closingBalance })
      // Subtracted in cents, since fractions such as 0.1 aren't exact in floating point.
      expect(toCents(totals.totalDebits) - toCents(totals.totalCredits)).toBe(toCents(closingBalance))
      // A customer who is missing from the aging report counts as owing 0.
      expect(fromCents(parties.find(({ partyId }) => partyId === id)?.totalCents ?? 0)).toBe(closingBalance)

      const account = await liveViews(shop.db).customer(id)
      const seen = new Map(entries.map(entry => [entry.id, toCents(entry.balance)]))
      // Rows are matched by id, and those that the statement doesn't hold are left out of the
      // comparison.
      const onPhone = (account?.statement ?? []).filter(entry => seen.has(entry.id))
      expect(onPhone.length).toBeGreaterThan(10)
      expect(onPhone.map(entry => entry.balanceAfterCents)).toEqual(onPhone.map(entry => seen.get(entry.id)))
    }
  },
)
