/*
 * Builds the description of a device's unit that the e-invoice client is created with. A new
 * device takes it from the setup form, a stored one from its row and the configuration, with
 * defaults for what is blank. Both read the unit's uuid out of the serial number, so the parts
 * written by `newSerialNumber` and those read back must agree.
 */
import { randomUUID } from 'node:crypto'
import { eq } from 'drizzle-orm'
import { SAUDI_VAT_REGEX } from '#common/buyer-vat.ts'
import type { ZatcaDeviceForm } from '#contract/zatca-onboarding.ts'
import { companyProfiles } from '#main/documents/tables.ts'
import type { EGSUnitInfo } from '#main/einvoice/index.ts'
import type { Reader } from '#main/runtime/index.ts'
import { ONLY_ROW } from '#main/settings/tables.ts'
import { BOTH_INVOICE_TYPES, type ZatcaConfigurationRow } from './configuration.ts'
import type { ZatcaDeviceRow } from './device-records.ts'

export const SOLUTION_NAME = 'KOLVENPOS'
const INDUSTRY = 'Retail'

/**
 * The parts are found again by splitting at '|', so neither the solution name nor the version may
 * contain that character.
 */
export const newSerialNumber = (appVersion: string): string =>
  `1-${SOLUTION_NAME}|2-${appVersion}|3-${randomUUID()}`

/** The unit of a device that is being created. The form's location and industry are not stored. */
export const unitOfSetup = (
  setup: ZatcaDeviceForm,
  serialNumber: string,
  appVersion: string,
): EGSUnitInfo => ({
  uuid: uuidIn(serialNumber) || randomUUID(),
  model: serialNumber.split('|')[1]?.replace(/^2-/, '') || appVersion,
  branchName: setup.branchName,
  branchIndustry: setup.industry ?? INDUSTRY,
  location: setup.location,
  commonName: setup.commonName,
  organizationName: setup.organizationName,
  countryCode: 'SA',
  vatNumber: setup.vatNumber,
  invoiceType: setup.invoiceType ?? BOTH_INVOICE_TYPES,
})

/** The unit of a stored device. Fails without a valid VAT number. */
export function getEgsUnit(
  db: Reader,
  device: Pick<ZatcaDeviceRow, 'commonName' | 'egsSerialNumber'>,
  config: ZatcaConfigurationRow | undefined,
): EGSUnitInfo {
  // The configuration is undefined when the environment has no usable row, which ends in the same
  // error as a malformed number.
  if (!config || !SAUDI_VAT_REGEX.test(config.vatNumber))
    throw new Error('VAT number غير صحيح — يجب أن يكون 15 رقم يبدأ وينتهي بـ 3')
  const { vatNumber, crNumber } = config
  const organizationName = config.organizationName || companyName(db) || (crNumber && `Org-${crNumber}`)
  // Either part may be missing without leaving a stray space: '2322' and ' Olaya ' give '2322
  // Olaya', and the street alone gives 'Olaya'.
  const address = [config.buildingNumber?.trim(), config.street?.trim()].filter(Boolean).join(' ')
  return {
    uuid: uuidIn(device.egsSerialNumber) || device.egsSerialNumber,
    branchName: (config.branchName || config.city)?.trim() || 'Riyadh Branch',
    branchIndustry: INDUSTRY,
    location: address || 'RRRD2929',
    commonName: device.commonName || `TST-886431145-${vatNumber}`,
    organizationName: organizationName?.trim() || 'Company LTD',
    countryCode: 'SA',
    vatNumber,
    invoiceType: config.invoiceTypes || BOTH_INVOICE_TYPES,
  }
}

/**
 * '1-KOLVENPOS|2-1.0|3-a3-b' gives 'a3-b'. A serial number without '|' is taken whole, because
 * `lastIndexOf` then returns -1 and the slice starts at 0. One that ends in '|' gives an empty
 * string, for which both callers have a fallback.
 */
const uuidIn = (serialNumber: string): string =>
  serialNumber.slice(serialNumber.lastIndexOf('|') + 1).replace(/^3-/, '')

function companyName(db: Reader): string | undefined {
  const company = db
    .select({ legalName: companyProfiles.legalName, name: companyProfiles.name })
    .from(companyProfiles)
    .where(eq(companyProfiles.id, ONLY_ROW))
    .get()
  // An empty legal name counts as missing, and without a profile row the result is undefined, so
  // the caller goes on to the `crNumber`.
  return company?.legalName || company?.name
}
