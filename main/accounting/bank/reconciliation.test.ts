/*
 * Tests bank reconciliation through the shop's requests, from the open lines to the accepted
 * statements. Each test starts from openAccount, which gives the bank account three known lines
 * and returns their ids with helpers for viewing and reconciling. The cases cover statements that
 * build on each other, the refusals, the separation of two accounts, and a statement with
 * thousands of lines.
 */
import { eq, sql } from 'drizzle-orm'
import { expect, test } from 'vitest'
import { auditLogs } from '#main/access/tables.ts'
import { auditTrail } from '#main/testing/test-audit.ts'
import { testClock } from '#main/testing/test-clock.ts'
import { createProduct } from '#main/testing/test-product.ts'
import { sell, startShift } from '#main/testing/test-sale.ts'
import { openTestShop } from '#main/testing/test-shop.ts'
import { inRiyadh } from '#main/testing/time-zone.ts'

/** A bank account with 1000.00 on 1 March, less 200.00 on the 5th and 50.00 on the 20th. */
async function openAccount() {
  // Days begin and end by the local time zone, so the expected UTC times below hold only in this
  // one, three hours ahead.
  inRiyadh()
  const shop = await openTestShop()
  const { request } = shop
  {
    using _clock = testClock('2027-03-01T09:00:00.000Z')
    await request('accounting:enable', { openingCash: 0, openingBank: 1000 })
  }
  // The test clock has ended with its block. The purchases are dated by their bare day, which is
  // entered as its noon, 09:00 in UTC.
  const buy = (name: string, cost: number, purchaseDate: string) =>
    request('accounting:create-asset', {
      name,
      cost,
      purchaseDate,
      fundedFrom: 'bank',
      salvage: 0,
      usefulLifeMonths: 12,
    })
  // The later purchase is entered first, so the desk gets entry number 3 although its date is
  // earlier. That shows that the view sorts by date and not by number.
  await buy('Lamp', 50, '2027-03-20')
  await buy('Desk', 200, '2027-03-05')
  const view = (statementDate: string, account = 'bank') =>
    request('accounting:recon-view', { account, statementDate })
  // Relies on that order by date: 1, 5 and 20 March.
  const [opening, desk, lamp] = (await view('2027-03-31')).open.map(({ lineId }) => lineId)
  const reconcile = (statementDate: string, statementBalance: number, lineIds: unknown[], account = 'bank') =>
    request('accounting:reconcile-bank', { account, statementDate, statementBalance, lineIds })
  return { ...shop, view, reconcile, opening, desk, lamp }
}

test('two statements clear the account line by line', async () => {
  const { db, view, reconcile, opening, desk, lamp } = await openAccount()
  // The lamp of 20 March is not yet open on the 5th, but the book balance counts it regardless:
  // 1000.00 - 200.00 - 50.00 = 750.00.
  expect(await view('2027-03-05')).toEqual({
    bookBalanceCents: 75_000,
    clearedBalanceCents: 0,
    open: [
      {
        lineId: opening,
        entryNumber: 1,
        date: '2027-03-01T09:00:00.000Z',
        description: 'Opening balances',
        sourceType: 'opening',
        amountCents: 100_000,
      },
      {
        lineId: desk,
        entryNumber: 3,
        date: '2027-03-05T09:00:00.000Z',
        description: 'Asset acquisition: Desk',
        sourceType: 'asset_acquisition',
        amountCents: -20_000,
      },
    ],
    history: [],
  })

  // The desk is named twice but counts once: 1000.00 - 200.00 = 800.00.
  const first = await reconcile('2027-03-05', 800, [opening, desk, desk])
  // Builds on the first statement, so the lamp alone is enough: 800.00 - 50.00 = 750.00.
  const second = await reconcile('2027-03-31', 750, [lamp])
  const accepted = (id: string) => ['accounting.bank.reconcile', 'BankReconciliation', id]
  expect(auditTrail(db, eq(auditLogs.entity, 'BankReconciliation'))).toEqual([
    [...accepted(first.id), { lines: 3 }],
    [...accepted(second.id), { lines: 1 }],
  ])
  expect(await view('2027-03-31')).toEqual({
    bookBalanceCents: 75_000,
    clearedBalanceCents: 75_000,
    open: [],
    history: [
      {
        ...second,
        statementDate: '2027-03-31T20:59:59.999Z',
        statementBalanceCents: 75_000,
        createdAt: expect.any(String),
      },
      {
        ...first,
        statementDate: '2027-03-05T20:59:59.999Z',
        statementBalanceCents: 80_000,
        createdAt: expect.any(String),
      },
    ],
  })
})

test('a statement that doesn’t fit is refused, and clears nothing', async () => {
  const { view, reconcile, opening, desk, lamp } = await openAccount()
  // The two lines make 800.00, so a single cent either way is refused, and the message tells the
  // difference with its sign.
  await expect(reconcile('2027-03-05', 800.01, [opening, desk])).rejects.toThrow('(difference 0.01).')
  await expect(reconcile('2027-03-05', 799.99, [opening, desk])).rejects.toThrow('(difference -0.01).')
  // The balance would fit, 1000.00 - 50.00, so it is only the lamp's date, one day after the
  // statement, that stops it.
  await expect(reconcile('2027-03-19', 950, [opening, lamp])).rejects.toThrow('after the statement date')
  await expect(reconcile('2027-03-31', 0, [opening, 'unknown'])).rejects.toThrow('does not belong')
  // Again the amount fits, but the line is one of the bank's and not of the card account.
  await expect(reconcile('2027-03-31', 1000, [opening], 'card_clearing')).rejects.toThrow('does not belong')
  // All three lines are still open, so none of the refused attempts left a mark.
  expect(await view('2027-03-31')).toMatchObject({ clearedBalanceCents: 0, open: { length: 3 }, history: [] })

  await reconcile('2027-03-05', 800, [opening, desk])
  await expect(reconcile('2027-03-31', 750, [lamp, desk])).rejects.toThrow('already reconciled')
  // The balance has to include what was cleared before: -50.00 - (800.00 - 50.00) = -800.00.
  await expect(reconcile('2027-03-31', -50, [lamp])).rejects.toThrow('(difference -800.00).')
})

test('a card payment that was just taken waits on its own account', async () => {
  const shop = await openAccount()
  const tea = await createProduct(shop, { sellingPrice: 11.5 })
  await startShift(shop)
  await sell(shop, [{ productId: tea }], { payments: [{ method: 'card', amount: 11.5 }] })
  // The far date takes in the payment whatever the time of the sale. Nothing posts it explicitly
  // here; the view does so before it reads.
  const { open, ...balances } = await shop.view('2100-01-01', 'card_clearing')
  expect(open).toMatchObject([{ amountCents: 1150 }])
  expect(balances).toEqual({ bookBalanceCents: 1150, clearedBalanceCents: 0, history: [] })
  await shop.reconcile('2027-03-31', 1000, [shop.opening])
  await shop.reconcile('2100-01-01', 11.5, [open[0]?.lineId], 'card_clearing')
  // The bank's cleared balance stays at its own 1000.00, untouched by the 11.50 of the card
  // account's statement.
  expect(await shop.view('2100-01-01')).toMatchObject({ clearedBalanceCents: 100_000 })
})

// The condition picks one entry and one account, so the cross join yields one line for each of the
// 5000 array elements, all dated like the opening entry.
test('a month of card payments is cleared at once', async () => {
  const { db, view, reconcile } = await openAccount()
  // 5000 of 1.00
  db.transaction(tx =>
    tx.run(sql`
      INSERT INTO "JournalLine" ("id", "entryId", "accountId", "entryDate", "debitCents", "creditCents")
      SELECT new_id(), "JournalEntry"."id", "Account"."id", "entryDate", 100, 0
      FROM json_each(${JSON.stringify(Array(5000).fill(0))}), "JournalEntry", "Account"
      WHERE "number" = 1 AND "systemKey" = 'card_clearing'`),
  )
  const lineIds = (await view('2027-03-31', 'card_clearing')).open.map(({ lineId }) => lineId)
  await reconcile('2027-03-31', 5000, lineIds, 'card_clearing')
  expect(await view('2027-03-31', 'card_clearing')).toMatchObject({ clearedBalanceCents: 500_000, open: [] })
  // The limit applies to the ids as sent: these are 10,001 copies of one id, which would be a
  // single line once duplicates are dropped.
  await expect(reconcile('2027-03-31', 0, Array(10_001).fill('one'))).rejects.toThrow('At most 10,000')
})
