/*
 * Drives the order board with fake timers against a scripted service. Each test opens a watching
 * board, changes the service's orders, delays or failures, moves time on with `pass` and then
 * compares the cards, locks, refusals or accepted moves. Since the clock stands still in between,
 * polls, taps and slow answers overlap at exact moments.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { wireFormOf } from '#contract/error-payload.ts'
import type { InboxState } from '#contract/online.ts'
import type { RestaurantOrderDetail, RestaurantOrderStatus } from '#contract/restaurant.ts'
import { createOrderBoard, DOUBLE_TAP_MS, isLocked, type OrderRequests, POLL_MS } from './order-board.ts'
import { advanceOf, type Variant } from './order-view.ts'

beforeEach(() => void vi.useFakeTimers())
afterEach(() => void vi.useRealTimers())

/**
 * The async form lets promises settle as well as timers, so `pass(0)` is enough for a load without
 * delay to arrive.
 */
const pass = vi.advanceTimersByTimeAsync

const orderOf = (id: string, status: RestaurantOrderStatus): RestaurantOrderDetail => ({
  id,
  status,
  label: id,
  orderType: 'takeaway',
  openedAt: '2026-05-01T12:00:00.000Z',
  saleId: null,
  tableId: null,
  tableCode: null,
  notes: null,
  firedAt: null,
  readyAt: null,
  completedAt: null,
  lineCount: 0,
  total: 0,
  lines: [],
  payment: 'due',
})

/** A board that watches a scripted service. A list is read when it is asked for, and may arrive later. */
async function openBoard(statuses: Record<string, RestaurantOrderStatus>) {
  // `statuses` is the very object that was passed in, so a test that writes to it changes the next
  // list. That is how another screen's moves are played.
  const service = {
    statuses,
    listTakesMs: 0,
    isDown: false,
    refuses: '',
    moves: [] as string[],
    online: {} as Record<string, InboxState> | undefined,
  }
  const requests: OrderRequests = {
    async listOpen() {
      if (service.isDown) throw new Error('No answer')
      // A cancelled or completed order is missing from the list instead of showing its last
      // status, so the cards behind it move up.
      const open = Object.entries(statuses).filter(([, status]) => !/completed|cancelled/.test(status))
      if (service.listTakesMs) await new Promise(resolve => setTimeout(resolve, service.listTakesMs))
      return open.map(([id, status]) => orderOf(id, status))
    },
    async setStatus(id, status) {
      // A refusal is thrown before anything is recorded, so `moves` holds accepted steps only.
      if (status === service.refuses)
        throw new Error(wireFormOf({ code: 'VALIDATION_FAILED', message: `Not to ${status}.` }))
      service.moves.push(`${id} ${status}`)
      statuses[id] = status
    },
  }
  const store = createOrderBoard(requests, async () => {
    // Undefined stands for a request that fails, an empty object for a list without marks.
    if (!service.online) throw new Error('No answer')
    return Object.entries(service.online).map(([kitchenOrderId, syncState]) => ({
      kitchenOrderId,
      syncState,
    }))
  })
  const board = store.getState
  const close = board().watch()
  await pass(0)

  /** Taps the advance button of whichever card is at this place now. */
  async function tap(place: number, variant: Variant = 'kitchen') {
    // Looked up at the moment of the tap: once a card has left, the same place means the next
    // order, as it does for a thumb.
    const order = board().orders?.[place]
    const advance = order && advanceOf(order.status, variant)
    if (!advance) throw new Error(`There is no button at place ${place}`)
    // Not awaited, because the action ends only after its own load. With a slow list that needs
    // the clock to move, and the test would hang.
    void board().advance(order, advance.steps)
    await pass(0)
  }
  const shown = () => board().orders?.map(({ id, status }) => `${id} ${status}`)
  return { service, board, tap, shown, close }
}

test('it polls until it is closed, and keeps its cards while loads fail', async () => {
  const { service, board, shown, close } = await openBoard({ tea: 'pending' })
  service.isDown = true
  await pass(POLL_MS)
  expect([shown(), board().hasLoadFailed]).toEqual([['tea pending'], true])

  service.isDown = false
  service.statuses.cake = 'pending'
  await pass(POLL_MS)
  expect([shown(), board().hasLoadFailed]).toEqual([['tea pending', 'cake pending'], false])
  expect(isLocked(board(), 'tea')).toBe(false) // an order added at the end moves no card

  close()
  expect(vi.getTimerCount()).toBe(0)
})

test.each([
  ['moves an order once', { tea: 'pending', cake: 'ready' }, 'tea preparing', 'tea ready'],
  [
    'spares the card that slid into its place',
    { tea: 'ready', cake: 'ready' },
    'tea completed',
    'cake completed',
  ],
] as const)('a double tap %s', async (_, statuses, first, later) => {
  const { service, tap } = await openBoard({ ...statuses })
  await tap(0)
  // The locks end 400 ms after the first tap, so at 399 ms the second one still finds its card
  // locked. One more millisecond lets the third through.
  await pass(DOUBLE_TAP_MS - 1)
  await tap(0)
  expect(service.moves).toEqual([first])

  await pass(1)
  await tap(0)
  expect(service.moves).toEqual([first, later])
})

test.each(['preparing', 'cancelled'] as const)(
  'a tap does nothing just after a poll has shown that its order is %s',
  async status => {
    const { service, tap } = await openBoard({ tea: 'pending', cake: 'pending' })
    service.statuses.tea = status
    await pass(POLL_MS)
    // In the cancelled case tea has left and cake stands at this place. It is locked because it
    // moved, so the tap does not reach it either.
    await tap(0)
    expect(service.moves).toEqual([])
  },
)

test('a new mark of online ordering locks its card for a moment, and outlasts a failed list', async () => {
  const { service, board } = await openBoard({ tea: 'pending', cake: 'pending' })
  const online = () => board().orders?.map(order => order.online)
  const locked = () => ['tea', 'cake'].filter(id => isLocked(board(), id))
  service.online = { tea: 'RECEIVED' }
  await pass(POLL_MS)
  expect([online(), locked()]).toEqual([['RECEIVED', undefined], ['tea']])

  service.online = { tea: 'CLAIMED' } // its button stays as it was
  await pass(POLL_MS)
  expect([online(), locked()]).toEqual([['CLAIMED', undefined], []])

  // The orders still load, so the cards are shown anew with the marks of the last list that came.
  service.online = undefined
  await pass(POLL_MS)
  expect(online()).toEqual(['CLAIMED', undefined])
})

test('a poll from before a move does not take it back, even while the next load is under way', async () => {
  const { service, tap, shown } = await openBoard({ tea: 'pending' })
  service.listTakesMs = 2000
  await pass(POLL_MS + 1000)
  await tap(0)
  // The poll asked at 10 s answers at 12 s with the old status, and the load that follows the move
  // at 11 s answers at 13 s. At 12.5 s only the first has come, so the status seen is the one
  // shown at the move itself.
  await pass(1500)
  expect(shown()).toEqual(['tea preparing'])
})

test('a poll that was overtaken is dropped; polls that are all slow still show', async () => {
  const { service, board, shown } = await openBoard({ tea: 'pending' })
  service.listTakesMs = 2000
  await pass(POLL_MS)
  service.listTakesMs = 0
  service.statuses.tea = 'preparing'
  await board().refresh()
  // The poll's answer arrives now, still saying pending, but the refresh asked after it has
  // already been shown.
  await pass(2000)
  expect(shown()).toEqual(['tea preparing'])

  service.listTakesMs = 1.5 * POLL_MS
  service.statuses.tea = 'ready'
  // Each list now takes 15 s. The poll asked at 20 s answers at 35 s, when the one from 30 s is
  // already under way. It is shown all the same, because a load is outdated by a later answer or a
  // move, not by a later request.
  await pass(3 * POLL_MS)
  expect(shown()).toEqual(['tea ready'])
})

test('a refusal outlasts the polls and its order, until the next action', async () => {
  const { service, board, tap, shown } = await openBoard({ tea: 'pending', cake: 'ready' })
  // The board has not polled since, so tea still looks pending and the tap asks for a step that is
  // refused.
  service.statuses.tea = 'cancelled'
  service.refuses = 'preparing'
  await tap(0)
  expect(shown()).toEqual(['cake ready'])
  await pass(3 * POLL_MS)
  expect(board().refusal).toMatchObject({
    heading: { en: 'tea', ar: 'tea' },
    message: { en: 'Not to preparing.' },
  })

  // This place now holds cake. Beginning its action is enough to clear the refusal about tea.
  await tap(0)
  expect(board().refusal).toBeUndefined()
})

test('"Delivered" stops at a refused step, and the next press goes on from there', async () => {
  const { service, board, tap, shown } = await openBoard({ rice: 'pending' })
  service.refuses = 'ready'
  await tap(0, 'incoming')
  // The first step stays accepted, and completing was not even asked for.
  expect([shown(), board().refusal?.message.en]).toEqual([['rice preparing'], 'Not to ready.'])

  service.refuses = ''
  await pass(DOUBLE_TAP_MS)
  // The steps are worked out anew from preparing, so that step is not sent twice.
  await tap(0, 'incoming')
  expect([service.moves, shown()]).toEqual([['rice preparing', 'rice ready', 'rice completed'], []])
})
