/*
 * Checks how long a typed purchase lives and which dates the next one proposes. The form store
 * belongs to the module and outlasts each test, so the setup has to replace its form, and the
 * clock is faked to step over midnight. The helpers stand for events in the shop, such as a lost
 * answer, a sign-in or a change of page, and the tests combine them and then read the current
 * draft.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { refusal } from '#contract/domain-error.ts'
import { procurementMessages } from '#contract/messages/procurement-messages.ts'
import { useShellStore } from '#renderer/shell/shell-store.ts'
import { forgetUnanswered, sendOnce } from '#renderer/ui/send-once.ts'
import { emptyDraft } from './purchase-draft.ts'
import {
  leavePurchases,
  PURCHASE,
  purchaseFormStore,
  startNextPurchase,
  startPurchaseOf,
} from './purchase-form.ts'
import { draftLine } from './test-draft.ts'

const formNow = () => purchaseFormStore.getState().form
const draftNow = () => formNow().store.getState().draft
/**
 * Without a time zone the text is read as local time, so the local day is the given one wherever
 * the tests run.
 */
const setDay = (day: string) => vi.setSystemTime(new Date(`${day}T10:00`))
const { setCurrentRouteId } = useShellStore.getState()
const typed = { supplierId: 'dairy', lines: [draftLine()] }

beforeEach(() => {
  vi.useFakeTimers()
  setDay('2026-12-28')
  setCurrentRouteId('purchases')
  startNextPurchase() // one that no earlier test is sending
  // `startPurchaseOf` keeps the form for the same user. Passing through somebody else makes sure
  // that "owner" begins with an empty one, without dates carried over by `startNextPurchase`.
  startPurchaseOf('nobody')
  startPurchaseOf('owner')
  formNow().change(typed)
})
afterEach(() => {
  forgetUnanswered(PURCHASE)
  vi.useRealTimers()
})

/**
 * The draft is passed as it is, not as a copy, because `startPurchaseOf` compares it by identity
 * with the one in the form.
 */
const lostAnswer = () =>
  sendOnce(PURCHASE, () => Promise.reject(new Error('Failed to fetch')), draftNow()).catch(() => {})

/**
 * The request never settles, so `isSending` stays true; awaiting it would hang the test.
 */
const send = () => void formNow().send(() => new Promise(() => {}))
const signIn = (userId: string) => () => {
  leavePurchases() // the end of a session closes the page
  startPurchaseOf(userId)
}
function goToTill() {
  // The route changes first, because `leavePurchases` keeps the form while the page is still the
  // current one.
  setCurrentRouteId('register')
  leavePurchases()
}

test.each<[string, () => unknown, () => void, boolean]>([
  ['the same user signs in', () => {}, signIn('owner'), true],
  ['another user signs in', () => {}, signIn('huda'), false],
  ['another user signs in, when the purchase has no answer', lostAnswer, signIn('huda'), true],
  ['another user signs in, while the purchase is on its way', send, signIn('huda'), true],
  ['the user goes to another page', () => {}, goToTill, false],
  ['the user goes to another page, when the purchase has no answer', lostAnswer, goToTill, true],
  ['the user goes to another page, while the purchase is on its way', send, goToTill, true],
])('%s', async (_, before, happens, isKept) => {
  await before()
  const form = formNow()
  setDay('2026-12-29')
  happens()
  // A kept form has goods, so its dates stay at the 28th; a new one was made on the 29th.
  formNow().renewDates(true)
  expect(draftNow()).toEqual(isKept ? { ...emptyDraft('2026-12-28'), ...typed } : emptyDraft('2026-12-29'))
  // files and goods that arrive late stay with the form for which they were read
  form.change({ notes: 'late' })
  expect(draftNow().notes).toBe(form === formNow() ? 'late' : '')
})

test('the next form keeps the dates of a pile of invoices until the day is over, also through a sign-in', () => {
  formNow().change({ invoiceDate: '2026-12-20', branchName: 'Olaya' })
  startNextPurchase()
  signIn('owner')()
  formNow().renewDates(true)
  expect(draftNow()).toEqual({ ...emptyDraft('2026-12-28'), invoiceDate: '2026-12-20', branchName: 'Olaya' })
  setDay('2026-12-29')
  // The 28th goes because it was proposed, the 20th because the form began with it and is now
  // being opened on another day.
  formNow().renewDates(true)
  expect(draftNow()).toEqual({ ...emptyDraft('2026-12-29'), branchName: 'Olaya' })
})

test('a form without goods that stays open overnight proposes the new day, but keeps a date that was typed', () => {
  formNow().change({ lines: [], invoiceDate: '2026-12-27' })
  // The second day shows that the proposed day moves along: 28 becomes 29, and 29 is then replaced
  // by 30.
  for (const day of ['2026-12-29', '2026-12-30']) {
    setDay(day)
    formNow().renewDates(true)
    expect(draftNow()).toMatchObject({ supplierId: 'dairy', invoiceDate: '2026-12-27', receivedAt: day })
  }
})

test.each([
  [
    'an invoice that was begun yesterday does not date the next one',
    '2026-12-28',
    ['2026-12-29', '2026-12-30'],
  ],
  ['a pile of invoices with a typed date goes on past midnight', '2026-12-20', ['2026-12-20', '2026-12-20']],
])('%s', (_, invoiceDate, nextDates) => {
  formNow().change({ invoiceDate })
  setDay('2026-12-29')
  startNextPurchase()
  formNow().renewDates(true)
  const dates = [draftNow().invoiceDate]
  setDay('2026-12-30') // while the form is open
  // With `false` the form is merely open, so a date taken over from the last invoice stays. In the
  // first case the 29th was proposed and becomes the 30th.
  formNow().renewDates(false)
  dates.push(draftNow().invoiceDate)
  expect(dates).toEqual(nextDates)
})

test('a purchase without an answer that somebody else completes on the next day does not date the one after', async () => {
  await lostAnswer()
  setDay('2026-12-29')
  // The form itself must survive this sign-in, since it knows that the 28th was only proposed. One
  // rebuilt from the draft on the 29th would take the 28th for a typed date.
  signIn('huda')()
  startNextPurchase()
  expect(draftNow()).toEqual(emptyDraft('2026-12-29'))
})

test('a carton that was scanned as the session ended is named without that reason', async () => {
  const { lookUps } = formNow()
  lookUps.enter({ text: '628100', asked: Promise.reject(new Error('AUTH_SESSION_EXPIRED')), add: () => {} })
  // Lets the rejected look-up be handled before the sign-in, which clears the reasons but keeps
  // the texts.
  await vi.advanceTimersByTimeAsync(0)
  startPurchaseOf('owner')
  expect(lookUps.store.getState().missed).toEqual([
    expect.objectContaining({ text: '628100', failure: undefined }),
  ])
})

test('a purchase that turned out to be recorded is still known as such after a sign-in', async () => {
  await formNow().send(() =>
    Promise.reject(refusal(procurementMessages.purchaseKeyReused, { isRecorded: true })),
  )
  // `startPurchaseOf` clears other failures; this one still tells the user that sending again is
  // pointless.
  startPurchaseOf('owner')
  expect(formNow().store.getState().failure).toMatchObject({ isRecorded: true })
})
