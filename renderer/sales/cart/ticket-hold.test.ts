/*
 * Runs holdTicket against a stubbed bridge and fake timers, and reads from the recorded calls
 * which sale was held when. Opening, replacing or clearing a ticket in registerStore triggers a
 * call at once, and the interval repeats it for the open ticket. An answer with an end comes back
 * into the store as ticketEnd.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { orderMessages } from '#contract/messages/order-messages.ts'
import type { CompleteSaleInput, HeldTicket, HoldTicketInput } from '#contract/sales.ts'
import { registerStore } from './register-store.ts'
import { holdTicket, RENEW_MS } from './ticket-hold.ts'

const paid = async () => ({ end: orderMessages.onlineOrderPaid })
const hold = vi.fn(async (_hold: HoldTicketInput): Promise<HeldTicket> => ({ end: null }))
vi.stubGlobal('desktopApi', { sales: { holdTicket: hold } })
/**
 * A null in this list is a release.
 */
const held = () => hold.mock.calls.map(([{ saleId }]) => saleId)
const { loadSuspendedSale, clearCart } = registerStore.getState()
const open = (id: string) =>
  loadSuspendedSale({ id, saleType: 'cash', customer: null, discount: 0, notes: null, lines: [] })

const SALE: CompleteSaleInput = { saleType: 'cash', lines: [], payments: [], saleDiscount: 0 }

let signOut: () => void
// The order matters: the interval must be created on the fake clock, and clearing before
// holdTicket subscribes keeps a release out of the recorded calls.
beforeEach(() => {
  vi.useFakeTimers()
  clearCart()
  signOut = holdTicket()
})
afterEach(() => {
  signOut()
  vi.useRealTimers()
  // Also removes the paid answer that a test has put in.
  hold.mockReset()
})

test('a ticket is held from the moment it is opened until it is cleared, replaced or nobody is signed in', async () => {
  await vi.advanceTimersByTimeAsync(RENEW_MS)
  expect(held()).toEqual([])
  open('one')
  await vi.advanceTimersByTimeAsync(RENEW_MS)
  open('two')
  clearCart()
  // One is held on opening and again after 3 seconds, two on opening, and null is the release.
  expect(held()).toEqual(['one', 'one', 'two', null])
  open('three')
  signOut()
  await vi.advanceTimersByTimeAsync(RENEW_MS)
  expect(held()).toHaveLength(5)
})

test('a ticket that can’t be sold any more says why until it is cleared, and isn’t held', async () => {
  hold.mockRejectedValueOnce(new Error('Failed to fetch'))
  open('one')
  await vi.advanceTimersByTimeAsync(0)
  expect(registerStore.getState().ticketEnd).toBeNull()
  hold.mockImplementationOnce(paid)
  await vi.advanceTimersByTimeAsync(3 * RENEW_MS)
  expect(registerStore.getState().ticketEnd).toEqual({
    en: 'This order is already paid.',
    ar: 'هذا الطلب مدفوع بالفعل.',
  })
  // The failed first call changes nothing and the second brings the end. The two later ticks send
  // nothing, because a ticket with an end is no longer renewed.
  expect(held()).toEqual(['one', 'one'])
  clearCart()
  expect(registerStore.getState().ticketEnd).toBeNull()
})

test.each([
  ['is on its way', { isSending: true }],
  ['has no answer', { unanswered: { request: SALE, cart: registerStore.getState() } }],
])('the register’s own sale may have ended the ticket while it %s: it stays held', async (_, state) => {
  open('one')
  registerStore.setState(state)
  hold.mockImplementation(paid)
  await vi.advanceTimersByTimeAsync(2 * RENEW_MS)
  // Opening and two renewals make three calls. The paid answers are ignored for now, and the first
  // renewal after the sale is settled records the end.
  expect([held().length, registerStore.getState().ticketEnd]).toEqual([3, null])
  registerStore.setState({ isSending: false, unanswered: null })
  await vi.advanceTimersByTimeAsync(RENEW_MS)
  expect(registerStore.getState().ticketEnd).not.toBeNull()
})
