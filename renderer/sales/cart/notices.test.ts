import { beforeEach, expect, test } from 'vitest'
import {
  dismissNotices,
  keepNotice,
  keepPrintFailure,
  noticeStore,
  settleNotice,
  settlePrintFailure,
} from './notices.ts'

const MISSED = { en: 'Not added', ar: 'لم يُضف' }
const open = () => noticeStore.getState().notices.map(({ about, count }) => `${about} ×${count}`)
const unprinted = () => noticeStore.getState().printFailures.map(({ receipt }) => receipt?.invoiceNumber)

beforeEach(dismissNotices)

test('of two things with the same code, the notice stays until both are added', () => {
  for (const code of ['milk', 'tea', 'milk']) keepNotice(MISSED, code)
  expect(open()).toEqual(['tea ×1', 'milk ×2'])
  settleNotice(['Whole milk', 'milk'])
  expect(open()).toEqual(['tea ×1', 'milk ×1'])
  settleNotice(['milk'])
  settleNotice(['milk'])
  expect(open()).toEqual(['tea ×1'])
})

test('a receipt that is printed after all is forgotten, and so is a failure without a receipt', () => {
  for (const id of ['1', '2', '1']) keepPrintFailure('No paper', { id, invoiceNumber: `INV-${id}` })
  keepPrintFailure('No paper')
  expect(unprinted()).toEqual(['INV-2', 'INV-1', undefined])
  settlePrintFailure('2')
  expect(unprinted()).toEqual(['INV-1'])
})
