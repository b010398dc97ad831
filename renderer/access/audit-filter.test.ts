/*
 * Checks how the filter on screen turns into a request.
 */
import { expect, test } from 'vitest'
import { openingFilter, queryOf } from './audit-filter.ts'

test('empty filters are left out of the query, and times are sent as UTC', () => {
  const to = new Date(2026, 11, 26, 23, 30, 59, 999)
  const open = { ...openingFilter(), search: '  ', from: '', to: '2026-12-26T23:30' }
  // The blank search becomes undefined, which toEqual treats like a missing key; 23:30 is sent as
  // 23:30:59.999.
  expect(queryOf(open, 2)).toEqual({ page: 2, pageSize: 25, dateTo: to.toISOString() })
  expect(queryOf({ ...open, search: ' sami ', category: 'cash', entity: 'Sale' }, 1)).toMatchObject({
    search: 'sami',
    category: 'cash',
    entity: 'Sale',
  })
})
