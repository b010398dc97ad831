import { ipcClient } from '#bridge/ipc-client.ts'
import { isValidVatNumber } from '#common/buyer-vat.ts'
import type { CreateCustomerInput } from '#contract/customers.ts'
import { refusal } from '#contract/domain-error.ts'
import { formMessages } from '#contract/messages/form-messages.ts'
import { saleMessages } from '#contract/messages/sale-messages.ts'
import type { Label } from '#renderer/ui/language.ts'
import { forgetUnanswered, sendOnce } from '#renderer/ui/send-once.ts'
import { BUYER, registerStore } from '../cart/register-store.ts'
import { type Buyer, buyerOf } from '../customers/buyer.ts'

export const buyerProblems = {
  name: { en: 'Enter the buyer company name', ar: 'اكتب اسم المنشأة المشترية' },
  vatNumber: {
    en: 'Invalid buyer VAT number (15 digits starting and ending with 3)',
    ar: 'الرقم الضريبي للمشتري غير صالح (15 رقمًا يبدأ وينتهي بـ 3)',
  },
  address: {
    en: 'Complete the buyer address (street, district, city)',
    ar: 'أكمل العنوان الوطني للمشتري (الشارع، الحي، المدينة)',
  },
  buildingNumber: formMessages.buildingNumber,
  postalCode: formMessages.postalCode,
} satisfies Record<string, Label>

/** The first thing that a standard tax invoice would lack. A chosen customer has a name already. */
export function buyerProblem(buyer: Buyer, hasCustomer: boolean): Label | undefined {
  const { vatNumber, street, district, city, buildingNumber, postalCode } = detailsOf(buyer)
  if (!hasCustomer && !buyer.name.trim()) return buyerProblems.name
  if (!isValidVatNumber(vatNumber)) return buyerProblems.vatNumber
  if (!street || !district || !city) return buyerProblems.address
  if (!/^\d{4}$/.test(buildingNumber)) return buyerProblems.buildingNumber
  return /^\d{5}$/.test(postalCode) ? undefined : buyerProblems.postalCode
}

/** Makes a customer carry the buyer's details, the chosen one or a new one, and returns that customer's id. */
export async function customerOfBuyer(
  buyer: Buyer,
  customerId: string | null,
  mayUpdate: boolean,
): Promise<string> {
  const details = detailsOf(buyer)
  if (!customerId) return await newCustomer({ name: buyer.name.trim(), creditLimit: 0, ...details })
  // a cashier may sell to a company, but not change it: send only a real change
  const stored = detailsOf(buyerOf(await ipcClient.customers.get(customerId)))
  if (JSON.stringify(stored) === JSON.stringify(details)) return customerId
  if (!mayUpdate) throw refusal(saleMessages.buyerChangeForbidden)
  await ipcClient.customers.update({ customerId, ...details }, crypto.randomUUID())
  return customerId
}

/** The cart's, if an earlier try of its sale has made one. */
async function newCustomer(input: CreateCustomerInput): Promise<string> {
  const entries = JSON.stringify(input)
  const made = registerStore.getState().newCustomer
  if (made?.entries !== entries) forgetUnanswered(BUYER)
  else if (made.id) return made.id
  registerStore.setState({ newCustomer: { entries } })
  const { answer } = await sendOnce(BUYER, key => ipcClient.customers.create(input, key))
  registerStore.setState({ newCustomer: { id: answer.id, entries } })
  return answer.id
}

const detailsOf = (buyer: Buyer) => ({
  vatNumber: buyer.vatNumber.trim(),
  crNumber: buyer.crNumber.trim() || null,
  street: buyer.street.trim(),
  buildingNumber: buyer.buildingNumber.trim(),
  district: buyer.district.trim(),
  city: buyer.city.trim(),
  postalCode: buyer.postalCode.trim(),
})
