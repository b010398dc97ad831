/*
 * Describes the supplier screens to photograph: the list, a refused form, the product search in
 * the edit form, and the dialogs of one supplier, the dairy. Views build on each other by opening
 * an earlier one and going a step further, so a change to how the profile opens also changes the
 * identity, history and statement views.
 */
import { suppliers } from '#renderer/procurement/supplier-labels.ts'
import { common } from '#renderer/ui/common-labels.ts'
import type { Label } from '#renderer/ui/language.ts'
import { SUPPLIERS } from '../window/shop-buying.ts'
import { dialog, further, route } from './common-views.ts'
import type { View } from './photographer.ts'

/** The dialog that a button in the dairy's row opens. */
const ofDairy = (name: string, { en, ar }: Label): View =>
  dialog(name, 'suppliers', { en: `${en} ${SUPPLIERS.dairy}`, ar: `${ar} ${SUPPLIERS.dairy}` })

const profile = ofDairy('supplier-profile', suppliers.viewSupplier)

export const SUPPLIER_VIEWS: readonly View[] = [
  route('suppliers'),
  {
    name: 'supplier-form-refused',
    async open(page, text) {
      await dialog('', 'suppliers', suppliers.newSupplier).open(page, text)
      // Tax registration is the one thing filled in before Create is pressed, so the form is
      // refused for what a registered supplier still lacks.
      await page.choose('combobox', 'التسجيل الضريبي', 'مسجل ضريبيًا')
      await page.click('button', text(common.create))
    },
  },
  {
    name: 'supplier-form-products',
    async open(page, text) {
      await ofDairy('', suppliers.editSupplier).open(page, text)
      await page.within('dialog', text(suppliers.editSupplier)).click('button', common.search.ar)
    },
  },
  ofDairy('supplier-payment', suppliers.recordPayment),
  profile,
  {
    name: 'supplier-identity',
    async open(page, text) {
      await profile.open(page, text)
      // DisclosureTriangle is the role Chromium gives to the summary of a details element.
      await page.click('DisclosureTriangle', `بيانات المورد: ${SUPPLIERS.dairy}`)
    },
  },
  further('supplier-history', profile, suppliers.purchaseHistory),
  further('supplier-statement', profile, suppliers.statement),
]
