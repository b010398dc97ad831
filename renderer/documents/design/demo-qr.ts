import type { DocumentCompany } from '#common/documents/document-input.ts'
import { encodeQrFields, money2 } from '#common/documents/phase1-qr.ts'
import { PLACEHOLDER } from './sheet/sheet-editor.ts'

export const DEMO_VAT_NUMBER = '311111111111113'

/** What an e-invoice's QR code holds until it is signed. */
const QR_PLACEHOLDERS = ['', 'pending', 'unsigned']

/** In place of hash, signature, key and the key's signature: the demo is never signed. */
const UNSIGNED_MARKS = [
  'DEMO-PREVIEW-HASH-NOT-A-REAL-INVOICE',
  'DEMO-PREVIEW-STAMP-NOT-A-REAL-INVOICE',
  'DEMO-PREVIEW-KEY',
  'DEMO-PREVIEW-SIG',
]

interface DemoFigures {
  readonly completedAt: string
  readonly total: number
  readonly tax: number
}

/** A payload with all nine fields, so that the code is as dense as a real one. */
export function demoQrPayload(company: DocumentCompany, { completedAt, total, tax }: DemoFigures): string {
  const fields = {
    sellerName: company.legalName || company.name,
    vatNumber: resolveDemoQrVatNumber(company),
    timestamp: completedAt.replace(/\.\d+Z$/, 'Z'),
    totalIncludingVat: money2(total),
    vatTotal: money2(tax),
  }
  for (const [name, value] of Object.entries(fields))
    if (QR_PLACEHOLDERS.includes(value.trim()))
      throw new Error(`ZATCA_QR_INCOMPLETE: field "${name}" is required for simplified invoices.`)
  return encodeQrFields([...Object.values(fields), ...UNSIGNED_MARKS])
}

function resolveDemoQrVatNumber({ vatNumber, taxId }: DocumentCompany): string {
  const typed = vatNumber?.trim()
  return (typed !== PLACEHOLDER && typed) || taxId?.trim() || DEMO_VAT_NUMBER
}
