import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { refusal } from '#contract/domain-error.ts'
import { procurementMessages } from '#contract/messages/procurement-messages.ts'
import { forgetUnanswered, sendOnce } from '#renderer/ui/send-once.ts'
import { emptyDraft } from './purchase-draft.ts'
import {
  PURCHASE,
  purchaseFormStore,
  startNextPurchase,
  startPile,
  startPurchaseOf,
} from './purchase-form.ts'
import { draftLine } from './test-draft.ts'

const formNow = () => purchaseFormStore.getState().form
const draftNow = () => formNow().store.getState().draft
const setDay = (day: string) => vi.setSystemTime(new Date(`${day}T10:00`))
const typed = { supplierId: 'dairy', lines: [draftLine()] }

beforeEach(() => {
  vi.useFakeTimers()
  setDay('2026-12-28')
  startNextPurchase() // one that no earlier test is sending
  startPurchaseOf('nobody')
  startPurchaseOf('owner')
  formNow().change(typed)
})
afterEach(() => {
  forgetUnanswered(PURCHASE)
  vi.useRealTimers()
})

const lostAnswer = () =>
  sendOnce(PURCHASE, () => Promise.reject(new Error('Failed to fetch')), draftNow()).catch(() => {})

test.each<[string, string, () => unknown, boolean]>([
  ['the same user', 'owner', () => {}, true],
  ['another user', 'huda', () => {}, false],
  ['another user, when the purchase has no answer', 'huda', lostAnswer, true],
  [
    'another user, while the purchase is on its way',
    'huda',
    () => void formNow().send(() => new Promise(() => {})),
    true,
  ],
])('%s signs in', async (_, userId, before, isKept) => {
  await before()
  const form = formNow()
  setDay('2026-12-29')
  startPurchaseOf(userId)
  formNow().renewDates()
  expect(draftNow()).toEqual(isKept ? { ...emptyDraft('2026-12-28'), ...typed } : emptyDraft('2026-12-29'))
  // files and goods that arrive late stay with the form for which they were read
  form.change({ notes: 'late' })
  expect(draftNow().notes).toBe(form === formNow() ? 'late' : '')
})

test.each<[string, () => void, string]>([
  ['the day is over', () => setDay('2026-12-29'), '2026-12-29'],
  ['the page is opened again', startPile, '2026-12-28'],
])('the next form keeps the dates of a pile of invoices until %s', (_, happens, today) => {
  formNow().change({ invoiceDate: '2026-12-20', branchName: 'Olaya' })
  startNextPurchase()
  formNow().renewDates()
  expect(draftNow()).toEqual({ ...emptyDraft('2026-12-28'), invoiceDate: '2026-12-20', branchName: 'Olaya' })
  happens()
  formNow().renewDates()
  expect(draftNow()).toEqual({ ...emptyDraft(today), branchName: 'Olaya' })
})

test('a carton that was scanned as the session ended is named without that reason', async () => {
  const { lookUps } = formNow()
  lookUps.enter({ text: '628100', asked: Promise.reject(new Error('AUTH_SESSION_EXPIRED')), add: () => {} })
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
  startPurchaseOf('owner')
  expect(formNow().store.getState().failure).toMatchObject({ isRecorded: true })
})
