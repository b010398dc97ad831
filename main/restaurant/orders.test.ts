/*
 * Tests the life of a kitchen order against a test kitchen: its moves, the hook that hears of
 * them, the cook's display, creating and linking, refusals, rollback, and what online ordering
 * writes by itself. Most checks compare the stored row and the audit trail before and after a
 * request, so an unexpected extra write fails them too. Where time matters, a test clock is set
 * first and then moved on by hand.
 */
import { eq } from 'drizzle-orm'
import { expect, test, vi } from 'vitest'
import { type RestaurantOrderStatus, restaurantOrderStatusSchema } from '#contract/restaurant.ts'
import { auditLogs } from '#main/access/tables.ts'
import { currentWebRequest, getDiagnostics } from '#main/runtime/index.ts'
import { testClock } from '#main/testing/test-clock.ts'
import { kitchenOrderAdapter } from './kitchen-adapter.ts'
import { openTestKitchen } from './test-kitchen.ts'

/**
 * Null, so that the loop below can tell by a plain truth check whether a cell names a time or a
 * refusal.
 */
const REFUSED = null

/** The time that each move stamps. */
// biome-ignore format: a table
const MOVES = {
  // from     to pending  preparing  ready      completed      cancelled
  pending:   [REFUSED,    'firedAt', REFUSED,   REFUSED,       'completedAt'],
  preparing: [REFUSED,    REFUSED,   'readyAt', REFUSED,       'completedAt'],
  ready:     [REFUSED,    REFUSED,   REFUSED,   'completedAt', 'completedAt'],
  completed: [REFUSED,    REFUSED,   REFUSED,   REFUSED,       REFUSED],
  cancelled: [REFUSED,    REFUSED,   REFUSED,   REFUSED,       REFUSED],
}
/**
 * Cells of `MOVES` are found by position in this list, so its order must be that of the table's
 * heading: pending, preparing, ready, completed, cancelled.
 */
const STATUSES = restaurantOrderStatusSchema.options

test.each(STATUSES)('every allowed and refused move of an order that is %s', async from => {
  using clock = testClock('2027-03-01T09:00:00.000Z')
  const kitchen = await openTestKitchen()
  // One order for each target, because a move that succeeds changes its order and would spoil the
  // next column's start.
  const orders = await Promise.all(STATUSES.map(async to => ({ to, id: await kitchen.order(from) })))
  // Setting up happens at 09:00 and the moves at 09:01, so the expected stamp can't be one left
  // over from bringing the order to `from`.
  await clock.advance(60_000)
  for (const [column, { to, id }] of orders.entries()) {
    const [before, audit, stamp] = [kitchen.stored(id), kitchen.audit(), MOVES[from][column]]
    if (stamp) {
      const changes = { status: to, [stamp]: '2027-03-01T09:01:00.000Z' }
      expect(await kitchen.move(id, to)).toMatchObject(changes)
      // Compares the whole row: from preparing to ready, for example, the status and `readyAt`
      // change, and a change to any other column fails the test.
      expect(kitchen.stored(id)).toEqual({ ...before, ...changes })
      expect(kitchen.audit()).toEqual([
        ...audit,
        ['restaurant-order.status', 'RestaurantOrder', id, { status: to }],
      ])
    } else {
      const message = `Cannot move order from ${from} to ${to}.`
      await expect(kitchen.move(id, to)).rejects.toMatchObject({ code: 'VALIDATION_FAILED', message })
      expect([kitchen.stored(id), kitchen.audit()]).toEqual([before, audit])
    }
  }
})

// Whichever move comes second has nowhere to go. After pending to preparing, preparing again isn't
// allowed; after ready to completed or to cancelled, the order has ended.
test.each<RestaurantOrderStatus[]>([
  ['pending', 'preparing', 'preparing'],
  ['ready', 'completed', 'cancelled'],
  ['ready', 'cancelled', 'completed'],
])('of two moves sent together one wins: from %s to %s and to %s', async (from, ...targets) => {
  const hook = vi.fn()
  const kitchen = await openTestKitchen({ onRestaurantOrderStatus: hook })
  const id = await kitchen.order(from)
  const earlier = kitchen.audit().length
  // Forgets the calls made while the order was brought to its first status, so that those counted
  // below come from the two moves.
  hook.mockClear()
  const answers = await Promise.allSettled(targets.map(status => kitchen.move(id, status)))
  // A refused move adds an empty list and so drops out. Comparing the rest with a list of one
  // status shows both that a single move won and that its status is the stored one.
  const winners = answers.flatMap(answer => (answer.status === 'fulfilled' ? answer.value.status : []))
  expect(winners).toEqual([kitchen.stored(id)?.status])
  expect(kitchen.audit()).toHaveLength(earlier + 1)
  expect(hook.mock.calls).toEqual([[id, ...winners]])
})

test('the status hook is not waited for, fails no move, and runs outside the browser’s session', async () => {
  const requestsSeen: unknown[] = []
  // Fails in three ways: it throws at once for preparing, returns a rejected promise for ready,
  // and one that never settles for completed. A request that waited for the hook would hang on the
  // last.
  const kitchen = await openTestKitchen({
    onRestaurantOrderStatus(_orderId, status) {
      requestsSeen.push(currentWebRequest())
      if (status === 'preparing') throw new Error('thrown by the hook')
      return status === 'ready' ? Promise.reject(new Error('rejected by the hook')) : new Promise(() => {})
    },
  })
  // The moves come from a signed-in browser, so that there is a web request which the hook could
  // wrongly see. It must find undefined each time.
  const browser = kitchen.openBrowser()
  await browser.signIn('owner')
  const orderId = await kitchen.order()
  for (const status of ['preparing', 'ready', 'completed'])
    expect(await browser.request('restaurant-orders:set-status', { orderId, status })).toMatchObject({
      status,
    })
  expect(requestsSeen).toEqual([undefined, undefined, undefined])
  // Polled, because the requests don't wait for the hook, and its rejection may be noted after
  // they have answered.
  await expect
    .poll(() => getDiagnostics().map(({ message }) => message))
    .toEqual(expect.arrayContaining(['thrown by the hook', 'rejected by the hook']))
})

test('an order that is cancelled while it is made stays on the kitchen’s display until the cook has seen it', async () => {
  using clock = testClock('2027-03-01T09:00:00.000Z')
  const { request, order, move, listOpen } = await openTestKitchen()
  // In the order of the names below: one being prepared, one ready, one that the kitchen hasn't
  // begun, and one that stays open.
  const ids = [await order('preparing'), await order('ready'), await order(), await order('preparing')]
  await order('completed')
  const [dismissed = '', forgotten = '', notBegun = '', open = ''] = ids
  await expect(request('restaurant-orders:dismiss', open)).rejects.toThrow("This order isn't cancelled.")
  // The order that wasn't begun has no `firedAt`, so `STOPPED_ORDERS` passes over it and the cook
  // never sees it as cancelled.
  for (const id of [dismissed, forgotten, notBegun]) await move(id, 'cancelled')
  const shown = async () =>
    (await request('restaurant-orders:list-for-kitchen')).map(({ id, status }) => `${id} ${status}`)
  const all = [`${dismissed} cancelled`, `${forgotten} cancelled`, `${open} preparing`]
  expect(await shown()).toEqual(all)
  expect(await listOpen()).toMatchObject([{ id: open }])

  await request('restaurant-orders:dismiss', dismissed)
  expect(await shown()).toEqual(all.slice(1))
  // One hour past the day that `STOPPED_ORDERS` allows. The forgotten order goes without being
  // dismissed, while the open one has no such limit and stays.
  await clock.advance(25 * 60 * 60 * 1000)
  expect(await shown()).toEqual(all.slice(2))
})

test('an order is created and linked; its answers leave out what only the list reads', async () => {
  const { request, audit, stored, signIn } = await openTestKitchen()
  const owner = await signIn('owner')
  const { id: tableId } = await request('tables:save-table', { code: 'T1' })
  // The blank label comes back as null, the notes come back trimmed, and the order type that is
  // left out becomes dine-in.
  const order = await request('restaurant-orders:create', { tableId, label: '  ', notes: ' by the window ' })
  expect(order).toMatchObject({
    tableId,
    orderType: 'dine-in',
    status: 'pending',
    label: null,
    notes: 'by the window',
    saleId: null,
    tableCode: null,
    lineCount: 0,
    total: 0,
  })
  expect(stored(order.id)?.openedByUserId).toBe(owner.id)
  for (const saleId of ['first', 'second'])
    expect(await request('restaurant-orders:link-sale', { orderId: order.id, saleId })).toEqual({
      ...order,
      saleId,
    })
  // The first record belongs to saving the table and is left out. Both links are recorded, though
  // the second replaced the first.
  expect(audit().slice(1)).toEqual([
    ['restaurant-order.create', 'RestaurantOrder', order.id, { orderType: 'dine-in' }],
    ['restaurant-order.link-sale', 'RestaurantOrder', order.id, { saleId: 'first' }],
    ['restaurant-order.link-sale', 'RestaurantOrder', order.id, { saleId: 'second' }],
  ])
})

test('an unknown order, a table that is missing or switched off, and another order’s sale are refused', async () => {
  const { request, order, audit } = await openTestKitchen()
  const { id: switchedOff } = await request('tables:save-table', { code: 'T1', isActive: false })
  // Gives the sale to another order first, so that linking it to the one below must be refused.
  await request('restaurant-orders:link-sale', { orderId: await order(), saleId: 'sale' })
  const orderId = await order()
  const before = audit()
  for (const [channel, payload, message] of [
    ['restaurant-orders:set-status', { orderId: 'x', status: 'ready' }, 'The requested order was not found.'],
    ['restaurant-orders:link-sale', { orderId: 'x', saleId: 'y' }, 'The requested order was not found.'],
    ['restaurant-orders:link-sale', { orderId, saleId: 'sale' }, 'That value is already in use.'],
    ['restaurant-orders:create', { tableId: 'x' }, 'The selected table was not found.'],
    ['restaurant-orders:create', { tableId: switchedOff }, 'The selected table was not found.'],
  ] as const)
    await expect(request(channel, payload)).rejects.toThrow(message)
  expect(audit()).toEqual(before)
})

test('a change whose audit record can’t be written leaves nothing behind', async () => {
  const hook = vi.fn()
  const { db, request, order, listOpen } = await openTestKitchen({ onRestaurantOrderStatus: hook })
  const orderId = await order()
  const state = async () => [
    await request('tables:list-areas'),
    await request('tables:list'),
    await listOpen(),
  ]
  const before = await state()
  // Makes each insert into the audit log fail. `audited` runs after the order is written, so the
  // unchanged lists below show that the finished write was rolled back and not merely never begun.
  db.execute(`CREATE TRIGGER "full" BEFORE INSERT ON "AuditLog" BEGIN SELECT raise(ABORT, 'disk full'); END`)
  for (const [channel, payload] of [
    ['tables:save-area', { name: 'Hall' }],
    ['tables:save-table', { code: 'T1' }],
    ['restaurant-orders:create', {}],
    ['restaurant-orders:set-status', { orderId, status: 'preparing' }],
    ['restaurant-orders:link-sale', { orderId, saleId: 'sale' }],
  ] as const)
    await expect(request(channel, payload)).rejects.toThrow('The operation could not be completed.')
  expect(await state()).toEqual(before)
  // The hook mustn't hear of a status that was rolled back.
  expect(hook).not.toHaveBeenCalled()
})

test('online ordering writes in its own transaction, as nobody, and the status hook doesn’t echo it', async () => {
  const hook = vi.fn()
  const { db, stored } = await openTestKitchen({ onRestaurantOrderStatus: hook })
  // One transaction of the caller's own spans all four calls, which take its `tx` and open none
  // themselves.
  const id = db.transaction(tx => {
    const { id } = kitchenOrderAdapter.createOrder(tx, { orderType: 'takeaway', label: '#7', notes: null })
    kitchenOrderAdapter.setStatus(tx, id, 'preparing')
    kitchenOrderAdapter.linkSale(tx, id, 'sale')
    kitchenOrderAdapter.audit(tx, 'online-order.receive', id, { number: 7 })
    return id
  })
  expect(stored(id)).toMatchObject({
    label: '#7',
    saleId: 'sale',
    openedByUserId: null,
    firedAt: expect.any(String),
  })
  // An unknown id gives null here, where staff's requests fail with not found.
  expect([id, 'unknown'].map(each => kitchenOrderAdapter.getStatus(db, each))).toEqual(['preparing', null])
  // The list must match in length too: creating, moving and linking through the adapter leave no
  // records, and the one found is what the caller wrote itself.
  expect(db.select().from(auditLogs).where(eq(auditLogs.entityId, id)).all()).toMatchObject([
    { actorUserId: null, action: 'online-order.receive', metadataJson: '{"source":"online-orders"}' },
  ])
  expect(hook).not.toHaveBeenCalled()
})
