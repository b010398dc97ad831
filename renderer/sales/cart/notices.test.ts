/*
 * Checks how notices and print failures are merged, ordered and settled, with a faked clock where
 * times matter.
 */
import { beforeEach, expect, test, vi } from 'vitest'
import {
  dismissNotices,
  keepNotice,
  keepPrintFailure,
  noticeStore,
  settleNotice,
  settlePrintFailure,
} from './notices.ts'

const MISSED = { en: 'Not added', ar: 'لم يُضف' }
/**
 * Shows each notice with its number of times, in the store's order, the newest last.
 */
const open = () => noticeStore.getState().notices.map(({ about, times }) => `${about} ×${times.length}`)
const unprinted = () => noticeStore.getState().printFailures.map(({ receipt }) => receipt?.invoiceNumber)

beforeEach(dismissNotices)

test('of two things with the same code, each is settled by one that was scanned after its notice appeared', () => {
  const clock = vi.spyOn(performance, 'now')
  for (const [code, at] of [
    ['milk', 10],
    ['tea', 20],
    ['milk', 30],
  ] as const) {
    // The second milk joins the first, giving times 10 and 30, and moves behind tea.
    clock.mockReturnValue(at)
    keepNotice(MISSED, code)
  }
  clock.mockRestore()
  const afterScanAt = (at: number) => {
    settleNotice(['Whole milk', 'milk'], at)
    return open()
  }
  expect(afterScanAt(5)).toEqual(['tea ×1', 'milk ×2'])
  // 10 is before 25, so the earliest time goes and 30 stays; a scan at 28 then settles nothing,
  // and one at 35 does.
  expect(afterScanAt(25)).toEqual(['tea ×1', 'milk ×1'])
  expect(afterScanAt(28)).toEqual(['tea ×1', 'milk ×1'])
  expect(afterScanAt(35)).toEqual(['tea ×1'])
  expect(afterScanAt(40)).toEqual(['tea ×1'])
})

test('a receipt that is printed after all is forgotten, and so is a failure without a receipt', () => {
  // The second failure of receipt 1 replaces the first and goes to the end.
  for (const id of ['1', '2', '1']) keepPrintFailure('No paper', { id, invoiceNumber: `INV-${id}` })
  keepPrintFailure('No paper')
  expect(unprinted()).toEqual(['INV-2', 'INV-1', undefined])
  settlePrintFailure('2')
  expect(unprinted()).toEqual(['INV-1'])
})
