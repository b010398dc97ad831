/*
 * Pins how missing details of a supplier are worded, and when the note on payables names an
 * account.
 */
import { expect, test } from 'vitest'
import { emptySupplierProfile } from '#contract/suppliers.ts'
import { identityOf, payablesNote } from './supplier-identity.ts'

/**
 * Has neither a profile nor a payables account, so each case adds just what it is about.
 */
const supplier = {
  id: 's1',
  name: 'مزرعة',
  phone: null,
  email: null,
  balance: 0,
  isActive: true,
  createdAt: '2026-01-01T00:00:00.000Z',
}

// Due days of 0 must read "0", while a credit limit that isn't set must read as unspecified.
test.each([
  ['no profile', undefined, ['غير محدد', 'غير محدد', 'غير محدد']],
  ['an empty profile', emptySupplierProfile(), ['غير محدد', '0', 'غير محدد']],
  ['no credit at all', { ...emptySupplierProfile(), city: 'جدة', creditLimit: 0 }, ['جدة', '0', '0']],
])('a supplier with %s: a zero is a value, and nothing else that is empty is', (_, profile, texts) => {
  const facts = new Map(identityOf({ ...supplier, profile }))
  expect(['المدينة', 'أيام الاستحقاق', 'حد الائتمان'].map(caption => facts.get(caption))).toEqual(texts)
})

test('the payables account is named only where it is known', () => {
  // The semicolon right after the word shows that nothing was put between them.
  expect(payablesNote(supplier)).toContain('الحالي؛ ')
  expect(payablesNote({ ...supplier, payablesAccount: { code: '2100', name: 'الموردون' } })).toContain(
    'الحالي: 2100 — الموردون؛ ',
  )
})
