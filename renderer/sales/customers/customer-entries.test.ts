/*
 * Saves edits through the test shop's customer requests, to prove that updateOf sends just the
 * changed fields.
 */
import { expect, test } from 'vitest'
import { openTestShop } from '#main/testing/test-shop.ts'
import { type CustomerEntries, entriesOf, updateOf } from './customer-entries.ts'

test('an edit from a page that was opened earlier keeps what was changed since', async () => {
  const { request } = await openTestShop()
  const opened = await request('customers:create', { name: 'Palm', phone: '0501', creditLimit: 500 })
  const save = (change: Partial<CustomerEntries>) =>
    request('customers:update', updateOf(opened, [], { ...entriesOf(opened), ...change }))
  await save({ creditLimit: '100' })
  // `opened` still says 500, but the limit wasn't touched, so it isn't sent and 100 stays. The
  // blank phone becomes null.
  expect(await save({ phone: ' ' })).toEqual({ ...opened, creditLimit: 100, phone: null })
  expect(await save({})).toMatchObject({ creditLimit: 100, phone: null })
})
