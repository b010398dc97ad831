/*
 * Plays days in a test shop and checks that the cash account follows the real cash once shifts are
 * counted. openShop signs in an owner, whose sales and payments run outside a shift, and two
 * cashiers with drawers of their own. The first two tests follow one drawer with fixed sums and
 * read the last journal entry. The third walks at random through 40 days, keeps its own total in
 * allCents and compares it with the books at the end of each day.
 */
import { expect, test } from 'vitest'
import { fromCents, toCents } from '#common/decimal.ts'
import { pick, randomNumbers } from '#main/testing/random-numbers.ts'
import { createProduct } from '#main/testing/test-product.ts'
import { buy, createSupplier } from '#main/testing/test-purchase.ts'
import { onAccount, returnGoods, sell, startShift, writeDebitNote } from '#main/testing/test-sale.ts'
import { openTestShop } from '#main/testing/test-shop.ts'
import { entriesOf } from '../test-books.ts'

/** An owner who works without a shift, and two cashiers; Noor owes 100,000.00. */
async function openShop() {
  const shop = await openTestShop({ staff: { owner: 'administrator', huda: 'cashier', omar: 'cashier' } })
  await shop.signIn('owner')
  const tea = await createProduct(shop, { sellingPrice: 11.5 })
  const { id: noor } = await shop.request('customers:create', { name: 'Noor' })
  // Noor's debt outlasts the walk below. In a day of seven steps nextAmount gives at most 14.06 +
  // 28.12 + … + 899.84 = 1,785.62, so 40 days, with the 1.00 at the end of each, take at most
  // 71,464.80.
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
    paySupplier: async (amount: number, supplierId: string) =>
      shop.request('suppliers:record-payment', { supplierId, method: 'cash', amount }),
  }
}

test('what the books have already is neither over nor short when the drawer is counted', async () => {
  const shop = await openShop()
  const { request, db, huda, tea } = shop
  const shiftId = await startShift(huda, 100)
  await shop.payDebt(30)
  // the 30.00 are in the opening cash
  await request('accounting:enable', { openingCash: 130, openingBank: 0 })
  // Of the 50.00 the drawer keeps 23.00 for two pieces at 11.50; 27.00 is change.
  const sale = await sell(huda, [{ productId: tea, quantity: 2 }], {
    payments: [{ method: 'cash', amount: 50 }],
  })
  await returnGoods(shop, sale, { [tea]: 1 })
  await writeDebitNote(shop, sale, { [tea]: 2 })
  // The card covers 5.00 of the 11.50, so 6.50 of the cash stays and 3.50 is change.
  await sell(shop, [{ productId: tea }], {
    payments: [
      { method: 'card', amount: 5 },
      { method: 'cash', amount: 10 },
    ],
  })
  await sell(shop, [{ productId: tea }])
  await shop.payDebt(70)
  await request('accounting:create-asset', {
    name: 'Scale',
    cost: 40,
    salvage: 0,
    usefulLifeMonths: 12,
    purchaseDate: new Date().toISOString(),
    fundedFrom: 'cash',
  })
  // 100 + 30 + 23 − 11.50 + 2 + 6.50 + 11.50 + 70 − 40, and 1.25 is missing
  await request('shifts:end', { shiftId, actualCash: 190.25 })
  await request('accounting:reconcile')
  // The sum above comes to 191.50. The count of 190.25 leaves 1.25, which the books hold as 125
  // cents.
  expect(entriesOf(db).at(-1)).toBe('Shift cash difference: cash_short 125, cash -125')

  // the next count starts with what is there
  await request('shifts:end', { shiftId: await startShift(huda, 190.25), actualCash: 190.25 })
  // Nothing posted means that the 1.25 is settled and isn't found missing a second time.
  expect(await request('accounting:reconcile')).toEqual({ posted: 0, failed: 0 })
})

test('a drawer that was counted as expected is short by the debt that was paid into it', async () => {
  const shop = await openShop()
  await shop.request('accounting:enable', { openingCash: 100, openingBank: 0 })
  const shiftId = await startShift(shop.huda, 100)
  await shop.payDebt(30)
  // The books have 100 + 30 = 130.00 and the drawer 100.00, hence the 3,000 cents.
  await shop.request('shifts:end', { shiftId, actualCash: 100 })
  await shop.request('accounting:reconcile')
  expect(entriesOf(shop.db).at(-1)).toBe('Shift cash difference: cash_short 3000, cash -3000')
})

/** Where cash lies. */
interface Place {
  cents: number
}

// a walk that fails shows its seed: put it here to repeat it
const seed = 1 + Math.trunc(Math.random() * 2 ** 30)

test(`the books know all cash of the shop, whatever went through two drawers (seed ${seed})`, async () => {
  const random = randomNumbers(seed)
  const shop = await openShop()
  const { request, tea } = shop
  const supplierId = await createSupplier(shop)
  await buy(shop, supplierId, [{ productId: tea, quantity: 1000, unitPrice: 1000 }])
  await request('accounting:enable', { openingCash: 50_000, openingBank: 0 })
  const { id: sessionId } = await request('cash:open', { openingBalance: 0 })
  // The opening cash of 50,000.00 in cents. It runs on from day to day, so an error on one day
  // still shows on the next.
  let allCents = 5_000_000

  for (let day = 0; day < 40; day++) {
    const safe: Place = { cents: 0 }
    const drawers: (Place & { cashier: typeof shop.huda; shiftId: string })[] = []
    // every sum of these is another one, so a count can tell them apart
    let amount = 7.03
    // In cents the amounts are 703 times 2, 4, 8 and so on, so two different selections from one
    // day can't add up to the same.
    const nextAmount = () => {
      amount *= 2
      return Math.round(amount * 100) / 100
    }
    // Without a place, each call picks a drawer at random, so at least one must be open. That
    // holds for the work below, which lies between the first open and the last close.
    const move = (riyals: number, place: Place = pick(random, drawers)) => {
      allCents += toCents(riyals)
      place.cents += toCents(riyals)
    }
    async function open(cashier: typeof shop.huda) {
      // The drawer starts with cash that the shop has already, so allCents stays as it is.
      const cents = 500_000 + random(9999)
      drawers.push({ cashier, shiftId: await startShift(cashier, fromCents(cents)), cents })
    }
    /** Some days nobody pays suppliers, and cash goes missing. */
    const isCareless = random(2) === 0
    async function close() {
      const [drawer] = drawers.splice(random(drawers.length), 1)
      if (!drawer) return
      // A negative loss is a surplus: a draw of 300 gives −700, and the drawer has 7.00 too much.
      const lostCents = isCareless ? random(5000) - 1000 : 0
      allCents -= lostCents
      drawer.cents -= lostCents
      await request('shifts:end', { shiftId: drawer.shiftId, actualCash: fromCents(drawer.cents) })
    }
    const overTheCounter = [
      async () => {
        const drawer = pick(random, drawers)
        await sell(drawer.cashier, [{ productId: tea }])
        move(11.5, drawer)
      },
      async () => {
        const paid = nextAmount()
        await shop.payDebt(paid)
        move(paid)
      },
      async () => {
        const drawer = pick(random, drawers)
        const sale = await sell(drawer.cashier, [{ productId: tea }])
        move(11.5, drawer)
        await returnGoods(shop, sale, { [tea]: 1 })
        // The owner gives this back, perhaps from another drawer than the one that took it.
        move(-11.5)
      },
    ]
    const elsewhereToo = [
      async () => {
        const paid = nextAmount()
        await shop.paySupplier(paid, supplierId)
        move(-paid, pick(random, [...drawers, safe]))
      },
      // the owner has a till without a shift, and a cash box
      async () => {
        await sell(shop, [{ productId: tea }])
        move(11.5, safe)
      },
      async () => {
        const spent = nextAmount()
        await request('cash:transact', { sessionId, kind: 'expense', amount: spent })
        move(-spent, safe)
      },
    ]
    const steps = isCareless ? overTheCounter : [...overTheCounter, ...elsewhereToo]
    const work = async (count: number) => {
      for (let step = 0; step < count; step++) await pick(random, steps)()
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
    // Added by hand, because move would pick from drawers, which is empty by now.
    allCents += 100

    const { rows } = await request('accounting:trial-balance', {})
    const cash = rows.find(({ nameEn }) => nameEn === 'Cash on hand')
    expect((cash?.balanceDebitCents ?? 0) - (cash?.balanceCreditCents ?? 0), `day ${day}`).toBe(allCents)
  }
})
