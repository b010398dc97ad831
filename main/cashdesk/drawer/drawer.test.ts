/*
 * Drives the drawer through the requests of a test shop, from opening to closing, and compares the
 * answers, the stored rows, the audit entries and the sync events. Further tests cover the VAT of
 * expenses, refused amounts, the rule of one open session, and the permission that a transaction
 * needs. They all start from openDrawer, which signs in the owner and opens a session with 100
 * riyals.
 */
import { expect, test } from 'vitest'
import { findRow } from '#main/runtime/index.ts'
import { testClock } from '#main/testing/test-clock.ts'
import { openTestShop } from '#main/testing/test-shop.ts'
import { cashTransactions } from '../tables.ts'
import { deskTrail } from '../test-desk.ts'

const NOW = '2027-03-01T09:00:00.000Z'
const NOT_OPEN = 'An open cash session is required for this action.'
const BAD_VAT = 'حدد مبلغ ضريبة المصروف وأهلية الخصم، ضمن إجمالي المصروف.'

/**
 * `transact` fills in the id of the opened session, but a sessionId among the fields replaces it;
 * the case with an unknown session depends on that.
 */
async function openDrawer(options?: Parameters<typeof openTestShop>[0]) {
  const shop = await openTestShop(options)
  await shop.signIn('owner')
  const { id: sessionId } = await shop.request('cash:open', { openingBalance: 100, notes: 'Float' })
  const transact = (fields: object) => shop.request('cash:transact', { sessionId, ...fields })
  return { ...shop, sessionId, transact }
}

test('a session follows its transactions, also below zero, and closes on the counted cash', async () => {
  // Holds the time until the test ends, so that timestamps can be compared exactly. All
  // transactions then share one createdAt, and `seq` alone keeps them in order.
  using _ = testClock(NOW)
  const { db, request, sessionId, transact } = await openDrawer()
  await transact({ kind: 'deposit', amount: 50 })
  // 100 + 50 - 200 = -50: a withdrawal of more than the drawer holds is accepted.
  expect(await transact({ kind: 'withdrawal', amount: 200 })).toMatchObject({ currentBalance: -50 })
  // A recovery rate without any tax is accepted for income too; only a tax above zero is
  // restricted to expenses.
  await transact({ kind: 'income', amount: 300.1, taxAmount: 0, vatRecoveryBps: 5000 })
  await transact({ kind: 'expense', amount: 115, taxAmount: 15, vatRecoveryBps: 10_000 })
  await transact({ kind: 'adjustment', amount: 5 })
  const session = await transact({ kind: 'adjustment', amount: -8.25, reference: 'Recount' })
  // `amount` is a magnitude, so only signedAmount shows that the last adjustment took money out.
  expect(session.transactions.map(({ amount, signedAmount }) => [amount, signedAmount])).toEqual([
    [50, 50],
    [200, -200],
    [300.1, 300.1],
    [115, -115],
    [5, 5],
    [8.25, -8.25],
  ])
  // From -50: + 300.10 - 115 + 5 - 8.25 = 131.85. The expense counts with its VAT of 15 included.
  expect(session).toMatchObject({ currentBalance: 131.85, expectedBalance: null, closedBy: null })
  expect(await request('cash:status')).toEqual({
    register: { id: 'default', name: 'Main Register', isActive: true },
    openSession: session,
  })

  // The request has no notes, so those from the opening stay. The difference is 129.35 - 131.85 =
  // -2.50.
  expect(await request('cash:close', { sessionId, actualBalance: 129.35 })).toMatchObject({
    status: 'closed',
    closedBy: { displayName: 'owner' },
    expectedBalance: 131.85,
    actualBalance: 129.35,
    difference: -2.5,
    notes: 'Float',
  })
  // The adjustments are netted, 5 - 8.25 = -3.25, while withdrawals and expenses are given as
  // positive sums.
  expect(await request('cash:report')).toEqual({
    openSessionCount: 0,
    closedSessionCount: 1,
    totalDeposits: 50,
    totalWithdrawals: 200,
    totalExpenses: 115,
    totalIncome: 300.1,
    totalAdjustments: -3.25,
  })

  const count = { expectedBalanceCents: 13185, actualBalanceCents: 12935, differenceCents: -250 }
  const recount = { kind: 'adjustment', amountCents: -825 }
  const id = session.transactions.at(-1)?.id
  const actorUserId = session.openedBy.id
  const { audit, events } = deskTrail(db)
  // Entry 0 is the opening and 1 to 6 are the transactions, so slice(6) leaves the last
  // transaction and the closing. The events below follow the same order.
  expect([audit[0], ...audit.slice(6)]).toEqual([
    ['cash.session.open', sessionId, { openingBalanceCents: 10000 }],
    ['cash.transaction', sessionId, recount],
    ['cash.session.close', sessionId, count],
  ])
  const opened = { id: sessionId, openingBalanceCents: 10000, notes: 'Float', openedAt: NOW }
  expect([events[0], ...events.slice(6)]).toEqual([
    [
      'cash_session opened',
      sessionId,
      expect.objectContaining({ ...opened, status: 'open', closedAt: null }),
    ],
    [
      'cash_transaction created',
      id,
      { id, sessionId, ...recount, reference: 'Recount', notes: null, actorUserId, createdAt: NOW },
    ],
    ['cash_session closed', sessionId, { ...opened, ...count, status: 'closed', closedAt: NOW }],
  ])
})

// Half a cent is rounded up: 1501 × 5000 / 10000 = 750.5 gives 751. In the last row the VAT equals
// the whole expense, which is the highest that is still accepted.
test.each([
  [15.01, 5000, 1501, 751],
  [15, 0, 1500, 0],
  [115, 10_000, 11500, 11500],
])(
  'VAT of %d in an expense, recoverable at %d bps',
  async (taxAmount, vatRecoveryBps, taxCents, recoverableTaxCents) => {
    const { db, transact } = await openDrawer()
    const { transactions } = await transact({ kind: 'expense', amount: 115, taxAmount, vatRecoveryBps })
    expect(transactions.map(({ id }) => findRow(db, cashTransactions, id))).toMatchObject([
      { amountCents: 11500, taxCents, recoverableTaxCents },
    ])
  },
)

// 0.004 riyals become 0 cents, so they count as zero. The VAT cases are one cent above the
// expense, without a recovery rate, and on a deposit. The last row has two faults, and the closed
// door of the session is reported before the amount.
test.each([
  [{ kind: 'income', amount: 0.004 }, 'Transaction amount must not be zero.'],
  [{ kind: 'withdrawal', amount: -10 }, 'Transaction amount must be greater than zero.'],
  [{ kind: 'expense', amount: 115, taxAmount: 115.01, vatRecoveryBps: 10_000 }, BAD_VAT],
  [{ kind: 'expense', amount: 115, taxAmount: 15 }, BAD_VAT],
  [{ kind: 'deposit', amount: 115, taxAmount: 1, vatRecoveryBps: 0 }, BAD_VAT],
  [{ kind: 'income', amount: 0.004, sessionId: 'unknown' }, NOT_OPEN],
])('refuses the transaction %j', async (fields, message) => {
  const { transact } = await openDrawer()
  await expect(transact(fields)).rejects.toMatchObject({ code: 'VALIDATION_FAILED', message })
})

test('one session is open at a time, and a closed one never changes', async () => {
  const { request, sessionId, transact } = await openDrawer()
  const open = () => request('cash:open', { openingBalance: 20 })
  const close = () => request('cash:close', { sessionId, actualBalance: 0, notes: 'Banked' })
  await expect(open()).rejects.toThrow('A cash session is already open.')
  await transact({ kind: 'deposit', amount: 5 })
  const closed = await close()
  // Nothing was counted while 100 + 5 was expected, hence -105. The notes given at closing replace
  // 'Float'.
  expect(closed).toMatchObject({ difference: -105, notes: 'Banked' })

  const next = await open()
  // The new session starts from its own opening balance; nothing is carried over from the closed
  // one.
  expect(next).toMatchObject({ currentBalance: 20, transactions: [] })
  await expect(transact({ kind: 'deposit', amount: 5 })).rejects.toThrow(NOT_OPEN)
  await expect(close()).rejects.toThrow(NOT_OPEN)
  // Comparing with `closed` also shows that the refused requests above left that session as it
  // was.
  expect(await request('cash:list', {})).toMatchObject({ total: 2, items: [next, closed] })
  expect(await request('cash:list', { status: 'open' })).toMatchObject({ total: 1, items: [next] })
  // The second page of size 1 skips the newest session, while the total still counts both.
  expect(await request('cash:list', { page: 2, pageSize: 1 })).toMatchObject({ total: 2, items: [closed] })
  await expect(request('cash:get', 'unknown')).rejects.toMatchObject({ code: 'AUTH_NOT_FOUND' })
})

// The handler picks the permission by the kind of transaction, so either permission alone must
// leave the other kind forbidden.
test.each([
  ['cash.transact', 'deposit', 'adjustment'],
  ['cash.adjust', 'adjustment', 'deposit'],
])('%s allows a transaction of the kind %s, but no %s', async (permission, allowed, refused) => {
  const { request, signIn, transact } = await openDrawer({ staff: { owner: 'administrator', omar: null } })
  const { id: roleId } = await request('roles:create', {
    key: 'clerk',
    name: 'Clerk',
    description: 'At the drawer',
  })
  await request('roles:permissions:update', { roleId, permissionKeys: ['auth.login', permission] })
  const { items } = await request('users:list', { search: 'omar' })
  await request('roles:assign', { userId: items[0]?.id, roleIds: [roleId] })

  // From here `transact` acts as omar on a session that the owner opened: the permission decides,
  // not who opened it.
  await signIn('omar')
  expect((await transact({ kind: allowed, amount: 5 })).transactions).toMatchObject([{ actorName: 'omar' }])
  await expect(transact({ kind: refused, amount: 5 })).rejects.toMatchObject({ code: 'AUTH_FORBIDDEN' })
})
