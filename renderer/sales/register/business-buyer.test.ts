import { expect, test } from 'vitest'
import { EMPTY_BUYER } from '../customers/buyer.ts'
import { buyerProblem, buyerProblems } from './business-buyer.ts'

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
