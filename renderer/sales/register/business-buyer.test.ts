/*
 * Tests the check of a buyer's details and the customer that a sale creates or updates for them. A
 * table alters one valid company and expects the first problem found; the other two tests put a
 * fake `customers` API in place and look at the ids and keys that come out.
 */
import { expect, test, vi } from 'vitest'
import { registerStore } from '../cart/register-store.ts'
import { EMPTY_BUYER } from '../customers/buyer.ts'
import { buyerProblem, buyerProblems, customerOfBuyer } from './business-buyer.ts'

/**
 * Valid as it stands: the blanks around the VAT number are trimmed before the check, and an empty
 * `crNumber` is no problem.
 */
const company = {
  name: 'Palm Catering',
  vatNumber: ' 310122393500003 ',
  crNumber: '',
  street: 'King Fahd Road',
  buildingNumber: '7421',
  district: 'Olaya',
  city: 'Riyadh',
  postalCode: '12214',
}

// The order of the checks counts: the row with a bad VAT number and no city expects the VAT
// problem. Arabic digits fail because `\d` matches only 0 to 9.
test.each([
  [{}, false, undefined],
  [EMPTY_BUYER, false, buyerProblems.name],
  [{ name: ' ' }, true, undefined],
  [{ vatNumber: '310122393500004', city: '' }, false, buyerProblems.vatNumber],
  [{ district: ' ', postalCode: '' }, false, buyerProblems.address],
  [{ buildingNumber: '٧٤٢١' }, false, buyerProblems.buildingNumber],
  [{ postalCode: '1221' }, false, buyerProblems.postalCode],
])('the first problem of a buyer with %o (customer chosen: %s)', (change, hasCustomer, problem) =>
  expect(buyerProblem({ ...company, ...change }, hasCustomer)).toBe(problem),
)

test('a sale that is tried again makes no second customer of its buyer', async () => {
  // The id ends in the number of calls so far, so getting 'Palm Catering 1' twice shows that the
  // second try created nothing.
  const create = vi.fn(async ({ name }: { readonly name: string }) => ({
    id: `${name} ${create.mock.calls.length}`,
  }))
  vi.stubGlobal('desktopApi', { customers: { create } })
  const buy = (name = company.name) => customerOfBuyer({ ...company, name }, null, false)
  expect([await buy(), await buy()]).toEqual(['Palm Catering 1', 'Palm Catering 1'])
  expect(await buy('Oasis Hotels')).toBe('Oasis Hotels 2')
  // Clearing the cart also forgets the customer made for it, so the same company gets a third
  // call.
  registerStore.getState().clearCart()
  expect(await buy()).toBe('Palm Catering 3')
})

test("a change of the buyer's details has a key, so that a payment whose answer is lost goes on", async () => {
  const stored = { ...company, id: 'palm' }
  const update = vi.fn()
  vi.stubGlobal('desktopApi', { customers: { get: async () => stored, update } })
  // The stored city is Riyadh, so Jeddah is a real change, and `true` allows it to be sent.
  expect(await customerOfBuyer({ ...company, city: 'Jeddah' }, 'palm', true)).toBe('palm')
  expect(update).toHaveBeenCalledWith(expect.objectContaining({ city: 'Jeddah' }), expect.any(String))
})
