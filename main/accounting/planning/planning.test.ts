/*
 * Tests cost centres and budgets through requests, so names, permissions, input parsing and
 * storage are covered together. Each test opens its own shop and builds on its earlier steps, so
 * their order matters. Both end with the audit trail, which shows that changes were logged in
 * order and that refused requests left nothing behind.
 */
import { like } from 'drizzle-orm'
import { expect, test } from 'vitest'
import { auditLogs } from '#main/access/tables.ts'
import { auditTrail } from '#main/testing/test-audit.ts'
import { openTestShop } from '#main/testing/test-shop.ts'

test('cost centres are created, renamed, closed and made the default', async () => {
  const { db, request } = await openTestShop()
  const create = (code: string, name = 'Roastery') => request('accounting:create-cost-center', { code, name })
  // Spaces and lower case are put in on purpose: the centre has to come back as NORTH-1 and North.
  const north = await create(' north-1 ', ' North ')
  const east = await create('EAST')
  expect(north).toEqual({ id: expect.any(String), code: 'NORTH-1', name: 'North', isActive: true })
  await expect(create('north-1')).rejects.toThrow('Cost centre code already exists.')
  await expect(create('north_2')).rejects.toThrow('Cost centre code: 1-20 letters, digits or dashes.')

  const setDefault = (id: string | null) => request('accounting:set-default-cost-center', { id })
  expect(await setDefault(east.id)).toMatchObject({ enabled: false, defaultCostCenterId: east.id })
  const update = (changes: object) => request('accounting:update-cost-center', changes)
  const closed = { ...east, name: 'Far east', isActive: false }
  // The first update gives just the name, the second just the state. The result has both, so
  // neither update resets what the other has set.
  await update({ id: east.id, name: 'Far east' })
  expect(await update({ id: east.id, isActive: false })).toEqual(closed)
  // EAST was created after NORTH-1 but comes first, since the list is sorted by code.
  expect(await request('accounting:cost-centers')).toEqual([closed, north])
  await expect(update({ id: 'unknown', isActive: true })).rejects.toThrow('Cost centre not found.')

  // The closed centre exists and the other does not, yet both get the same message.
  for (const id of [east.id, 'unknown'])
    await expect(setDefault(id)).rejects.toThrow('Unknown or inactive cost centre.')
  // the default stays until it is changed, also when its centre is closed
  expect(await request('accounting:status')).toMatchObject({ defaultCostCenterId: east.id })
  expect(await setDefault(null)).toMatchObject({ defaultCostCenterId: null })

  const defaultSet = ['accounting.costcenter.default', 'Accounting', 'default']
  // Renaming logs isActive: true, because the record holds the resulting state even if that was
  // not what changed.
  expect(auditTrail(db, like(auditLogs.action, 'accounting.%'))).toEqual([
    ['accounting.costcenter.create', 'CostCenter', north.id, { code: 'NORTH-1' }],
    ['accounting.costcenter.create', 'CostCenter', east.id, { code: 'EAST' }],
    [...defaultSet, { id: east.id }],
    ['accounting.costcenter.update', 'CostCenter', east.id, { isActive: true }],
    ['accounting.costcenter.update', 'CostCenter', east.id, { isActive: false }],
    [...defaultSet, { id: null }],
  ])
})

test('a budget is replaced as a whole, or not at all', async () => {
  const { db, request } = await openTestShop()
  await request('accounting:enable', { openingCash: 0, openingBank: 0 })
  const ids = new Map((await request('accounting:accounts')).map(({ code, id }) => [code, id]))
  type Line = readonly [code: string, amount: number]
  // A code that is no account is passed on as the id itself, which is how 'unknown' becomes an
  // unknown account.
  const budget = (...lines: readonly Line[]) =>
    lines.map(([code, amount]) => ({ accountId: ids.get(code) ?? code, amount }))
  // The test amounts are whole, so 900 times 100 gives exactly the 90000 cents expected.
  const stored = (...lines: readonly Line[]) =>
    budget(...lines).map(({ accountId, amount }) => ({ accountId, amountCents: amount * 100 }))
  const set = (lines: unknown, period: object = { year: 2027 }) =>
    request('accounting:set-budget', { ...period, lines })

  // The line of 5400 has amount 0 and is missing from the result.
  expect(await set(budget(['4100', 900], ['5400', 0]))).toEqual(stored(['4100', 900]))
  await set(budget(['5400', 10]), { year: 2027, month: 3 })
  expect(await set(budget(['5400', 120], ['4100', 1000]))).toEqual(stored(['5400', 120], ['4100', 1000]))
  // 1110 is of the wrong type as well, but the unknown account beside it is reported first.
  for (const [message, lines] of [
    ['An account appears twice in the budget.', budget(['4100', 1], ['4100', 2])],
    ['Unknown account in the budget.', budget(['1110', 1], ['unknown', 1])],
    ['Only revenue and expense accounts can be budgeted.', budget(['4100', 1], ['1110', 1])],
  ] as const)
    await expect(set(lines)).rejects.toThrow(message)
  const yearly = { year: 2027, month: 0 }
  // Set without a month, read with month 0, and unchanged by the three refused attempts.
  expect(await request('accounting:budget', yearly)).toEqual(stored(['5400', 120], ['4100', 1000]))

  expect(await set([], yearly)).toEqual([])
  // Clearing the budget of month 0 leaves the one of month 3 alone.
  expect(await request('accounting:budget', { year: 2027, month: 3 })).toEqual(stored(['5400', 10]))
  // The counts are of lines given, not stored: the first is 2 although one row was kept. The
  // refused attempts have no record.
  expect(auditTrail(db, like(auditLogs.action, 'accounting.budget.%')).map(row => row.slice(1))).toEqual(
    [2, 1, 2, 0].map(lines => ['Budget', '2027', { lines }]),
  )
})
