import type { ZatcaDeviceForm } from '#contract/zatca-onboarding.ts'
import { TEST_UNIT } from './test-invoice.ts'

/** The setup form of the seller that `testInvoice` names. */
export const TEST_DEVICE_FORM: ZatcaDeviceForm = {
  commonName: TEST_UNIT.commonName,
  environment: 'production',
  vatNumber: TEST_UNIT.vatNumber,
  organizationName: TEST_UNIT.organizationName,
  branchName: TEST_UNIT.branchName,
  location: TEST_UNIT.location,
  invoiceType: TEST_UNIT.invoiceType,
  crNumber: '1010101234',
  buildingNumber: '2322',
  street: 'طريق الملك فهد',
  district: 'العليا',
  city: 'الرياض',
  postalCode: '12211',
}
