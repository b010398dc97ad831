/*
 * Checks that two edits begun from the same old copy of a supplier don't undo each other. Each
 * case saves twice through the draft functions against a test shop, and the final supplier must
 * hold the changes of both saves.
 */
import { expect, test } from 'vitest'
import type { SupplierProfile } from '#contract/suppliers.ts'
import { createProduct } from '#main/testing/test-product.ts'
import { openTestShop } from '#main/testing/test-shop.ts'
import { draftOf, draftOver, inputOf, type SupplierDraft } from './supplier-draft.ts'

const REGISTERED = { vatStatus: 'registered', country: 'AE', vatNumber: '100' } as const
/**
 * The profile is partial as well, so a case can name just the profile fields it changes.
 */
type Change = Partial<Omit<SupplierDraft, 'profile'>> & { readonly profile?: Partial<SupplierProfile> }

test.each<[string, Change, Change, object]>([
  [
    'the credit limit stays',
    { profile: { creditLimit: 500 } },
    { profile: { city: 'جدة' } },
    { creditLimit: 500, city: 'جدة' },
  ],
  [
    'the VAT number stays',
    { profile: REGISTERED },
    { profile: { notes: 'Fridays' } },
    { ...REGISTERED, notes: 'Fridays' },
  ],
  [
    'the country and the VAT number stay',
    { profile: REGISTERED },
    { profile: { vatStatus: 'unregistered' } },
    { ...REGISTERED, vatStatus: 'unregistered' },
  ],
])('%s when a page that was opened earlier saves', async (_, first, second, profile) => {
  const shop = await openTestShop()
  const productIds = [await createProduct(shop)]
  // Both saves start from this copy, which is out of date once the first one is stored.
  const opened = await shop.request('suppliers:create', { name: 'Gulf', phone: '0501' })
  const save = async ({ profile, ...change }: Change) => {
    const draft = draftOf(opened)
    const entered = { ...draft, ...change, profile: { ...draft.profile, ...profile } }
    const stored = await shop.request('suppliers:get', opened.id)
    return shop.request('suppliers:update', {
      supplierId: opened.id,
      ...inputOf(draftOver(opened, [], entered, stored)),
    })
  }
  // The second save still sees phone 0501 in its opened copy and doesn't touch it, so the expected
  // 0502 has to come from the stored supplier.
  await save({ phone: '0502', productIds, ...first })
  expect(await save({ email: 'a@gulf.sa', ...second })).toMatchObject({
    phone: '0502',
    email: 'a@gulf.sa',
    productIds,
    profile,
  })
})
