/*
 * Reads the seller's e-invoicing record and shapes it to the contract's type. Without a stored row
 * the caller gets a fixed record marked as not configured, so it needs no null check. Nothing is
 * written here.
 */
import { type ZatcaConfiguration, zatcaConfigurationSchema } from '#contract/settings.ts'
import { zatcaConfigurations } from '#main/einvoicing/tables.ts'
import { findRow, type Reader } from '#main/runtime/index.ts'
import { ONLY_ROW } from './tables.ts'

/**
 * All callers share this one object, so it must not be changed in place. It also supplies the
 * fallbacks for single fields of a stored row.
 */
const NOT_CONFIGURED: ZatcaConfiguration = {
  id: ONLY_ROW,
  branchId: 'default',
  environment: 'not_configured',
  vatNumber: null,
  crNumber: null,
  buildingNumber: null,
  street: null,
  streetAr: null,
  district: null,
  districtAr: null,
  city: null,
  cityAr: null,
  postalCode: null,
  country: 'SA',
  invoiceTypes: '0100',
  isEnabled: false,
  createdAt: '',
  updatedAt: '',
}

/** Shows the seller's e-invoicing record; the rows of single environments belong to e-invoicing itself. */
export class ZatcaConfigurationService {
  readonly #db: Reader

  constructor(db: Reader) {
    this.#db = db
  }

  getZatcaConfiguration(): ZatcaConfiguration {
    const stored = findRow(this.#db, zatcaConfigurations, ONLY_ROW)
    if (!stored) return NOT_CONFIGURED
    // the schema leaves out what the settings don't show
    return zatcaConfigurationSchema.parse({
      ...stored,
      environment: stored.environment || NOT_CONFIGURED.environment,
      country: stored.country || NOT_CONFIGURED.country,
    })
  }
}
