import { effectiveTaxRateBps } from '#common/vat.ts'
import { findRow, type Reader } from '#main/runtime/index.ts'
import { ONLY_ROW, systemSettings } from './tables.ts'

/** The one VAT rate of the shop. */
export const uniformVatBps = (db: Reader): number =>
  effectiveTaxRateBps('S', findRow(db, systemSettings, ONLY_ROW)?.defaultTaxRateBps ?? 0)
