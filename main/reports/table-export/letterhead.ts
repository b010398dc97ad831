import { companyProfiles } from '#main/documents/tables.ts'
import { attempt, findRow, type Reader } from '#main/runtime/index.ts'
import { ONLY_ROW } from '#main/settings/tables.ts'

export interface CompanyHeader {
  readonly name: string
  readonly legalName: string | null
  readonly vatNumber: string | null
  readonly crNumber: string | null
  readonly address: string | null
  /** A data address. */
  readonly logo: string | null
}

/** What a file says besides its table: whose it is, who exported it and when. */
export interface Letterhead {
  readonly company: CompanyHeader
  readonly exporter: string
  readonly exportedAt: Date
}

export function companyHeader(db: Reader): CompanyHeader {
  // the table is worth saving without its header too
  const profile = attempt('export:table', () => findRow(db, companyProfiles, ONLY_ROW))
  return {
    name: profile?.name ?? '',
    legalName: profile?.legalName ?? null,
    vatNumber: profile?.vatNumber ?? null,
    crNumber: profile?.crNumber ?? null,
    address: [profile?.address, profile?.city].filter(Boolean).join('، ') || null,
    logo: logoAddress(profile?.logoData, profile?.logoMimeType),
  }
}

function logoAddress(data?: string | null, type?: string | null): string | null {
  if (!data || !type) return null
  return data.startsWith('data:') ? data : `data:${type};base64,${data}`
}

/** In the shop's time zone: "01/03/2027, 12:00:00". */
export const timeText = (time: Date): string => time.toLocaleString('en-GB')
