/*
 * Reads and writes the seller's configuration, one row per environment, with the id derived from
 * the environment's name. Reads fall back to an older shared row when the environment has none of
 * its own, and `loadConfig` then decides whether that row may count. Writes go to the
 * environment's own row, which from then on hides the shared one for that environment.
 */
import { type ZatcaDeviceForm, zatcaEnvironmentSchema } from '#contract/zatca-onboarding.ts'
import type { ZATCAEnvironment } from '#main/einvoice/index.ts'
import { findRow, type Handled, insertRow, type Reader, type Tx, updateRow } from '#main/runtime/index.ts'
import { zatcaConfigurations } from '../tables.ts'

export type ZatcaConfigurationRow = typeof zatcaConfigurations.$inferSelect

export const ENVIRONMENTS: readonly ZATCAEnvironment[] = zatcaEnvironmentSchema.options
/** The flags for standard and simplified invoices together. */
export const BOTH_INVOICE_TYPES = '1100'
/** The row from before each environment had its own. */
const LEGACY_ID = 'default'

/**
 * Null, undefined and any unknown name become 'sandbox', so a row id or client can be derived from
 * whatever a stored row holds.
 */
export const normalizeEnv = (environment: string | null | undefined): ZATCAEnvironment =>
  ENVIRONMENTS.find(known => known === environment) ?? 'sandbox'

const zatcaConfigIdForEnv = (environment: string): string => `default-${normalizeEnv(environment)}`

/** The environment's row, else the legacy row whatever environment it names. */
export const findConfig = (db: Reader, environment: string): ZatcaConfigurationRow | undefined =>
  findRow(db, zatcaConfigurations, zatcaConfigIdForEnv(environment)) ?? findLegacyConfig(db)

export const findLegacyConfig = (db: Reader): ZatcaConfigurationRow | undefined =>
  findRow(db, zatcaConfigurations, LEGACY_ID)

/** Like `findConfig`, but a legacy row of another environment doesn't count. */
export function loadConfig(db: Reader, environment: string): ZatcaConfigurationRow | undefined {
  const config = findConfig(db, environment)
  // A legacy row that names 'production' gives undefined when 'sandbox' is asked for, so
  // `getEgsUnit` throws instead of building a unit with the other environment's VAT number. An
  // empty or 'not_configured' environment fits every request.
  const isForeign =
    config?.id === LEGACY_ID && !['', 'not_configured', environment].includes(config.environment)
  return isForeign ? undefined : config
}

type Seller = Handled<
  ZatcaDeviceForm,
  | 'environment'
  | 'vatNumber'
  | 'organizationName'
  | 'branchName'
  | 'invoiceType'
  | 'crNumber'
  | 'buildingNumber'
  | 'street'
  | 'district'
  | 'city'
  | 'postalCode'
  // of the device itself
  | 'commonName'
  | 'egsSerialNumber'
  | 'location'
  | 'industry'
>

export function saveEgsConfig(tx: Tx, seller: Seller): void {
  const { environment } = seller
  const id = zatcaConfigIdForEnv(environment)
  const fields = {
    environment,
    vatNumber: seller.vatNumber,
    crNumber: stored(seller.crNumber),
    buildingNumber: stored(seller.buildingNumber),
    street: stored(seller.street),
    district: stored(seller.district),
    city: stored(seller.city),
    postalCode: stored(seller.postalCode),
    organizationName: stored(seller.organizationName),
    branchName: stored(seller.branchName),
    invoiceTypes: seller.invoiceType || BOTH_INVOICE_TYPES,
    isEnabled: true,
  }
  // An update replaces all these fields, so one left blank in the form clears what was stored
  // before.
  if (findRow(tx, zatcaConfigurations, id)) updateRow(tx, zatcaConfigurations, id, fields)
  else insertRow(tx, zatcaConfigurations, { id, ...fields })
}

/**
 * Blank text becomes null and ' Olaya ' becomes 'Olaya', so the fallbacks in `getEgsUnit` see a
 * missing value.
 */
const stored = (text: string): string | null => text.trim() || null
