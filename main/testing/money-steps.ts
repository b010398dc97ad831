/*
 * Prepares a list of named steps that put random money traffic through the client's requests. The
 * two customers are created once, before the list exists, and the steps draw from them. Sales made
 * by one step are kept in a shared list, from which the return and debit note steps pick, so those
 * two do nothing until a sale has been made. Cash, shift and asset steps first ask for the current
 * state and then choose what to do, which lets the steps run in any order.
 */
import { fromCents, toCents } from '#common/decimal.ts'
import type { SafeSaleSummary } from '#contract/sale-record.ts'
import { now, nowMs } from '#main/runtime/index.ts'
import { pick, type Random } from './random-numbers.ts'
import type { testClient } from './test-client.ts'
import { returnGoods, sell, writeDebitNote } from './test-sale.ts'

type Client = Pick<ReturnType<typeof testClient>, 'request'>
type Step = [name: string, step: (productId: string) => unknown]

const DAY_MS = 86_400_000

/** What moves money or changes the books, beside plain trade: credit, cash, shifts, assets, entries and closed months. */
export async function moneySteps({ request }: Client, random: Random): Promise<Step[]> {
  const shop = { request }
  // The 1 keeps a draw of 0 from becoming an amount of zero.
  const riyals = (cents: number) => fromCents(1 + random(cents))
  const day = () => new Date(nowMs() - random(40) * DAY_MS).toISOString()
  const customers = await Promise.all(
    ['Noor', 'Sami'].map(name => request('customers:create', { name, creditLimit: 5000 })),
  )
  const sales: SafeSaleSummary[] = []
  // Looks back at no more sales than were made, and at most four: with two sales, draws of 0 and 1
  // give the offsets -1 and -2. Without sales it gives undefined, which the callers test for.
  const recentSale = () => sales.at(-1 - random(Math.min(4, sales.length)))

  /** Some is paid at once, by card and in cash, perhaps with change; the rest goes on the account. */
  async function sellOnAccount(productId: string) {
    const quantity = 1 + random(4)
    const unitPrice = riyals(2000)
    const total = toCents(unitPrice) * quantity
    // Card and cash are drawn independently, each against the whole total, so together they can
    // exceed it. For a total of 2000 cents, 1500 by card and 800 in cash leave -300: no credit
    // part is added and the sale counts as cash. With 500 by card alone, 1500 go on the account.
    const paid = [
      { method: 'card' as const, amount: fromCents(random(total)) },
      { method: 'cash' as const, amount: fromCents(random(total)) },
    ].filter(({ amount }) => amount > 0 && random(2))
    const left = total - paid.reduce((sum, { amount }) => sum + toCents(amount), 0)
    const credit = left > 0 ? [{ method: 'credit' as const, amount: fromCents(left) }] : []
    sales.push(
      await sell(shop, [{ productId, quantity, unitPrice }], {
        saleType: left > 0 ? 'credit' : 'cash',
        customerId: pick(random, customers).id,
        payments: [...paid, ...credit],
      }),
    )
  }
  const method = () => pick(random, ['cash', 'card', 'credit'] as const)
  // Takes back one piece of the sale's first line. The product that the step is given isn't used,
  // since the goods must come from a sale that exists.
  function takeBack() {
    const sale = recentSale()
    const [line] = sale?.lines ?? []
    const refund = { refundMethod: method(), owedFirst: random(2) > 0 }
    return sale && line && returnGoods(shop, sale, { [line.productId]: 1 }, refund)
  }
  function chargeMore() {
    const sale = recentSale()
    const [line] = sale?.lines ?? []
    return (
      sale &&
      line &&
      writeDebitNote(shop, sale, { [line.productId]: riyals(500) }, { paymentMethod: method() })
    )
  }
  const payDebt = () =>
    request('customers:record-payment', {
      customerId: pick(random, customers).id,
      method: pick(random, ['cash', 'card', 'transfer']),
      amount: riyals(3000),
    })

  async function moveCash() {
    const { openSession } = await request('cash:status')
    const session = openSession ?? (await request('cash:open', { openingBalance: riyals(9000) }))
    const kind = pick(random, ['deposit', 'withdrawal', 'expense', 'income', 'adjustment'])
    // An adjustment alone may be negative; the other kinds keep a positive amount and tell the
    // direction by their name.
    const amount = riyals(9000) * (kind === 'adjustment' && random(2) ? -1 : 1)
    // A seventh of the amount, rounded to whole cents: 1000 cents give 143.
    const tax =
      kind === 'expense'
        ? { taxAmount: fromCents(Math.round(toCents(amount) / 7)), vatRecoveryBps: 5000 }
        : {}
    await request('cash:transact', { sessionId: session.id, kind, amount, ...tax })
    // The counted balance is drawn without regard to what was moved, so it may differ from the
    // expected one. A later step that finds no open session opens a new one.
    if (random(5) === 0) await request('cash:close', { sessionId: session.id, actualBalance: riyals(9000) })
  }
  async function changeShift() {
    const { currentShift } = await request('shifts:current')
    if (currentShift) await request('shifts:end', { shiftId: currentShift.id, actualCash: riyals(9000) })
    else await request('shifts:start', { openingCash: riyals(9000) })
  }

  // Buys until four assets are in use, then either runs depreciation or disposes of the last one
  // listed. At that point the list has at least four entries, so there is an asset to dispose of.
  async function keepAssets() {
    const assets = (await request('accounting:assets')).filter(({ status }) => status !== 'disposed')
    const old = assets.at(-1)
    if (assets.length < 4)
      await request('accounting:create-asset', {
        name: 'Fridge',
        cost: riyals(99_999),
        salvage: 0,
        usefulLifeMonths: 1 + random(6),
        purchaseDate: day(),
        fundedFrom: pick(random, ['cash', 'bank', 'opening']),
      })
    else if (random(2)) await request('accounting:run-depreciation')
    else
      await request('accounting:dispose-asset', {
        assetId: old?.id,
        proceeds: riyals(50_000),
        receivedIn: 'bank',
        date: now().toISOString(),
      })
  }
  async function writeEntry() {
    const accounts = await request('accounting:accounts')
    // Entries refer to accounts by id, so the codes are looked up first. The same amount is
    // debited and credited, which keeps the entry balanced.
    const idOf = (code: string) => accounts.find(account => account.code === code)?.id
    const amount = riyals(9999)
    const { id } = await request('accounting:post-manual', {
      date: day(),
      description: 'Rent',
      lines: [
        { accountId: idOf('5400'), debit: amount, credit: 0 },
        { accountId: idOf('1120'), debit: 0, credit: amount },
      ],
    })
    if (random(3) === 0) await request('accounting:reverse', { entryId: id, reason: '' })
  }
  async function closeMonths() {
    const last = now()
    // Day 0 is the last day of the month before: 15 March becomes the end of February. In January
    // this also moves to the previous year, so year and month must both be read from the changed
    // date. The month is sent counted from 1.
    last.setDate(0)
    const month = { year: last.getFullYear(), month: last.getMonth() + 1 }
    if (random(4) === 0) return request('accounting:reopen-month', { reason: 'A late invoice' })
    if (random(9) === 0) return request('accounting:close-year', { year: now().getFullYear() - 1 })
    await request('accounting:run-depreciation')
    return request('accounting:close-month', month)
  }

  return [
    ['sell on account', sellOnAccount],
    ['take back from an account', takeBack],
    ['charge more', chargeMore],
    ['pay a debt', payDebt],
    ['move cash', moveCash],
    ['change the shift', changeShift],
    ['keep assets', keepAssets],
    ['write an entry', writeEntry],
    ['close a month', closeMonths],
    ['look at the books', () => request('accounting:journal', {})],
  ]
}
