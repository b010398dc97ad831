/*
 * Checks that purchases, reports and exports use the shop's calendar day, not the one in UTC. The
 * tests share one moment at which the two days, and even the months, differ, so a mix-up changes
 * the expected dates.
 */
import { beforeEach, expect, test, vi } from 'vitest'
import { localDayOf } from '#common/local-day-of.ts'
import type { SafeSupplierSummary } from '#contract/suppliers.ts'
import { emptyDraft } from './new-purchase/purchase-draft.ts'
import { requestOf } from './new-purchase/purchase-request.ts'
import { monthSoFar, reportQueryOf } from './report-filter.ts'
import { buildSuppliersExport } from './suppliers-export.ts'

/** Half past one on the first of March in Riyadh, and still February in UTC. */
const NIGHT = '2026-02-28T22:30:00.000Z'

// The local getters of Date follow TZ, so the results don't depend on the machine's own zone.
// Vitest runs the returned function after each test.
beforeEach(() => {
  vi.stubEnv('TZ', 'Asia/Riyadh')
  return () => void vi.unstubAllEnvs()
})

test("an invoice entered after midnight is of the new day, sent as the shop's noon", () => {
  const draft = { ...emptyDraft(localDayOf(new Date(NIGHT))), receivedAt: '' }
  // Noon in Riyadh, three hours ahead of UTC, is 09:00Z. The empty `receivedAt` is left undefined,
  // while a missing due date is sent as null.
  expect(requestOf(draft, 'key')).toMatchObject({
    invoiceDate: '2026-03-01T09:00:00.000Z',
    receivedAt: undefined,
    dueAt: null,
  })
})

test("the report covers whole days of the shop's month, and needs both its ends", () => {
  const filter = monthSoFar(localDayOf(new Date(NIGHT)))
  // Midnight on 1 March in Riyadh is 21:00Z on 28 February, and the last millisecond of that day
  // is 20:59:59.999Z.
  expect(reportQueryOf(filter)).toEqual({
    from: '2026-02-28T21:00:00.000Z',
    to: '2026-03-01T20:59:59.999Z',
    supplierId: null,
    productId: null,
    paymentStatus: 'all',
  })
  expect(() => reportQueryOf({ ...filter, to: '' })).toThrow('حدد بداية الفترة ونهايتها.')
})

test("the suppliers' export has the shop's days, and their balances summed to the halala", () => {
  const dairy: SafeSupplierSummary = {
    id: 'dairy',
    name: 'Dairy',
    phone: '055',
    email: null,
    balance: 0.3,
    isActive: true,
    createdAt: NIGHT,
  }
  const exportOf = (...suppliers: SafeSupplierSummary[]) =>
    buildSuppliersExport(suppliers, ({ en }) => en, new Date(NIGHT))
  // Plain addition of 0.3 and -0.1 gives 0.19999999999999998, so the footer's 0.2 requires a
  // rounded sum.
  expect(exportOf(dairy, { ...dairy, name: 'Farm', balance: -0.1, isActive: false })).toMatchObject({
    subtitle: 'All suppliers (active and disabled) — as of 2026-03-01',
    sections: [
      {
        rows: [
          ['Dairy', '055', '', 0.3, 'Active', '2026-03-01'],
          ['Farm', '055', '', -0.1, 'Disabled', '2026-03-01'],
        ],
        footer: ['Total balance', '', '', 0.2, '', ''],
      },
    ],
  })
  // Without suppliers there is no export at all, rather than one with an empty table.
  expect(exportOf()).toBeUndefined()
})
