import type { ZatcaArchiveRange } from '#contract/zatca-monitor.ts'

const MAX_BASE_NAME_LENGTH = 120

/** Such as KOLVENPOS-ZATCA-archive-2025-01-01_2025-01-31-2025-03-01T0930. */
export function folderName({ from, to }: ZatcaArchiveRange, isoTime: string): string {
  const stamp = isoTime.replaceAll(/[:.]/g, '').slice(0, 15)
  return `KOLVENPOS-ZATCA-archive-${from ?? 'start'}_${to ?? isoTime.slice(0, 10)}-${stamp}`
}

/** The name of an invoice's files. Only the number is cut: the UUID keeps two invoices from sharing a file. */
export function baseName(invoiceNumber: string, uuid: string): string {
  const ending = `__${safe(uuid)}`
  return safe(invoiceNumber).slice(0, Math.max(0, MAX_BASE_NAME_LENGTH - ending.length)) + ending
}

const safe = (name: string): string => name.replaceAll(/[^\w.-]+/g, '_')
