/*
 * Turns numbers into UBL amounts, percentages and allowances; the figures pass through
 * formatMoneyHalfUp, so their rounding is decided in one place.
 */
import { formatMoneyHalfUp } from '../invoice/format-decimal.ts'
import { element, leaf, type Markup } from '../xml/write-xml.ts'

export const amount = (name: string, value: number, currencyID: string): Markup =>
  leaf(name, formatMoneyHalfUp(value), { currencyID })

export const percent = (value: number): Markup => leaf('cbc:Percent', formatMoneyHalfUp(value))

/**
 * Without a category, as for a line's discount, writeXml skips the undefined child.
 */
export const allowanceCharge = (reason: string, value: number, currency: string, category?: Markup): Markup =>
  element('cac:AllowanceCharge', [
    leaf('cbc:ChargeIndicator', 'false'),
    leaf('cbc:AllowanceChargeReason', reason),
    amount('cbc:Amount', value, currency),
    category,
  ])
