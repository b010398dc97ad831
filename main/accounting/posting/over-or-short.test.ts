import { expect, test } from 'vitest'
import { fromCents } from '#common/decimal.ts'
import { pick, randomNumbers } from '#main/testing/random-numbers.ts'
import { testClock } from '#main/testing/test-clock.ts'
import { createProduct } from '#main/testing/test-product.ts'
import { onAccount, returnGoods, sell, startShift, writeDebitNote } from '#main/testing/test-sale.ts'
import { openTestShop } from '#main/testing/test-shop.ts'
import { entriesOf } from '../test-books.ts'

/** An owner who works without a shift, and two cashiers; Noor owes 100,000.00. */
async function openShop() {
  const shop = await openTestShop({ staff: { owner: 'administrator', huda: 'cashier', omar: 'cashier' } })
  await shop.signIn('owner')
  const tea = await createProduct(shop, { sellingPrice: 11.5 })
  const { id: noor } = await shop.request('customers:create', { name: 'Noor' })
  await sell(shop, [{ productId: tea, unitPrice: 100_000 }], onAccount(noor, 100_000))
  const cashier = async (name: string) => {
    const browser = shop.openBrowser()
    await browser.signIn(name)
    return browser
  }
  return {
    ...shop,
    tea,
    huda: await cashier('huda'),
    omar: await cashier('omar'),
    payDebt: (amount: number) =>
      shop.request('customers:record-payment', { customerId: noor, method: 'cash', amount }),
  }
}

test('what the books have already is neither over nor short when the drawer is counted', async () => {
  const shop = await openShop()
  const { request, db, huda, tea } = shop
  const shiftId = await startShift(huda, 100)
  await shop.payDebt(30)
  // the 30.00 are in the opening cash
  await request('accounting:enable', { openingCash: 130, openingBank: 0 })
  const sale = await sell(huda, [{ productId: tea, quantity: 2 }], {
    payments: [{ method: 'cash', amount: 50 }],
  })
  await returnGoods(shop, sale, { [tea]: 1 })
  await writeDebitNote(shop, sale, { [tea]: 2 })
  await shop.payDebt(70)
  await sell(shop, [{ productId: tea }], { payments: [{ method: 'cash', amount: 20 }] })
  // 100 + 30 + 23 − 11.50 + 2 + 70 + 11.50, and 1.25 is missing
  await request('shifts:end', { shiftId, actualCash: 223.75 })
  await request('accounting:reconcile')
  expect(entriesOf(db).at(-1)).toBe('Shift cash difference: cash_short 125, cash -125')

  // the next count starts with what is there
  await request('shifts:end', { shiftId: await startShift(huda, 223.75), actualCash: 223.75 })
  expect(await request('accounting:reconcile')).toEqual({ posted: 0, failed: 0 })
})

test('a drawer that was counted as expected is short by the debt that was paid into it', async () => {
  const shop = await openShop()
  await shop.request('accounting:enable', { openingCash: 100, openingBank: 0 })
  const shiftId = await startShift(shop.huda, 100)
  await shop.payDebt(30)
  await shop.request('shifts:end', { shiftId, actualCash: 100 })
  await shop.request('accounting:reconcile')
  expect(entriesOf(shop.db).at(-1)).toBe('Shift cash difference: cash_short 3000, cash -3000')
})

// a walk that fails shows its seed: put it here to repeat it
const seed = 1 + Math.trunc(Math.random() * 2 ** 30)

test(`the books know all cash that went through two drawers (seed ${seed})`, async () => {
  using clock = testClock()
  const random = randomNumbers(seed)
  const shop = await openShop()
  const { request, tea } = shop
  await request('accounting:enable', { openingCash: 50_000, openingBank: 0 })
  let allCents = 5_000_000

  for (let day = 0; day < 40; day++) {
    const drawers: { cents: number; cashier: typeof shop.huda; shiftId: string }[] = []
    async function open(cashier: typeof shop.huda) {
      const cents = 500_000 + random(9999)
      drawers.push({ cashier, shiftId: await startShift(cashier, fromCents(cents)), cents })
    }
    async function close() {
      const [drawer] = drawers.splice(random(drawers.length), 1)
      if (!drawer) return
      const lostCents = random(5000) - 1000
      allCents -= lostCents
      const actualCash = fromCents(drawer.cents - lostCents)
      await request('shifts:end', { shiftId: drawer.shiftId, actualCash })
      await clock.advance(1000)
    }
    const move = (drawer: { cents: number }, cents: number) => {
      allCents += cents
      drawer.cents += cents
    }
    async function work(count: number) {
      for (let step = 0; step < count; step++) {
        const drawer = pick(random, drawers)
        if (random(2)) {
          const cents = 1 + random(30_000)
          await shop.payDebt(fromCents(cents))
          move(drawer, cents)
          continue
        }
        const sale = await sell(random(3) ? drawer.cashier : shop, [{ productId: tea }])
        move(drawer, 1150)
        if (random(2)) continue
        await returnGoods(shop, sale, { [tea]: 1 })
        move(pick(random, drawers), -1150)
      }
    }
    await open(shop.huda)
    await work(2)
    await open(shop.omar)
    await work(3)
    await close()
    await work(2)
    if (random(2)) await request('accounting:reconcile')
    await close()
    // with nobody at the till
    await shop.payDebt(1)
    allCents += 100
    await clock.advance(1000)

    const { rows } = await request('accounting:trial-balance', {})
    const cash = rows.find(({ nameEn }) => nameEn === 'Cash on hand')
    expect((cash?.balanceDebitCents ?? 0) - (cash?.balanceCreditCents ?? 0), `day ${day}`).toBe(allCents)
  }
})
