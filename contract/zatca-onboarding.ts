// Creating a device, getting its certificates, and the journal of both.
import { z } from 'zod'
import { SAUDI_VAT_REGEX } from '#common/buyer-vat.ts'

export const zatcaEnvironmentSchema = z.enum(['sandbox', 'simulation', 'production'])

export const CR_NUMBER = /^[A-Za-z0-9]{1,30}$/
export const BUILDING_NUMBER = /^\d{4}$/
export const POSTAL_CODE = /^\d{5}$/

// trimmed, or a trailing space would reach the issued certificate
const filled = z.string().trim().min(1)

/** Every invoice carries the seller's registration and national address, so both are required here. */
export const zatcaDeviceFormSchema = z.object({
  commonName: filled,
  egsSerialNumber: z.string().min(1).optional(),
  environment: zatcaEnvironmentSchema,
  vatNumber: z.string().regex(SAUDI_VAT_REGEX),
  organizationName: filled,
  branchName: filled,
  location: filled,
  industry: z.string().min(1).optional(),
  invoiceType: z
    .string()
    .regex(/^[01]{4}$/)
    .optional(),
  crNumber: z.string().trim().regex(CR_NUMBER, 'SELLER_CR_REQUIRED'),
  buildingNumber: z.string().trim().regex(BUILDING_NUMBER, 'BUILDING_NUMBER_4_DIGITS'),
  street: filled.max(200, 'اسم الشارع 200 حرف على الأكثر.'),
  district: filled.max(100, 'اسم الحي 100 حرف على الأكثر.'),
  city: filled.max(100, 'اسم المدينة 100 حرف على الأكثر.'),
  postalCode: z.string().trim().regex(POSTAL_CODE, 'POSTAL_CODE_5_DIGITS'),
})
export type ZatcaDeviceForm = z.infer<typeof zatcaDeviceFormSchema>

export const zatcaDeviceReferenceSchema = z.object({ deviceId: z.string().min(1).max(64) })

/** The onboarding gate asks for the six digits, so that a wrong code is journaled. */
export const zatcaOtpInputSchema = zatcaDeviceReferenceSchema.extend({ otp: filled.max(32) })
export type ZatcaOtpInput = z.infer<typeof zatcaOtpInputSchema>

export interface ZatcaCreatedDevice {
  readonly success: true
  readonly deviceId: string
  readonly egsSerialNumber: string
  readonly csr: string
}

export type ZatcaCertificateDescription =
  | {
      readonly parsed: true
      readonly fingerprintSha256: string
      readonly serialNumber: string
      readonly subject: string
      readonly issuer: string
      readonly validFrom: string
      readonly validTo: string
    }
  | { readonly parsed: false; readonly tokenSha256: string }

/** The gateway's verdict on one sample document. */
export interface ZatcaComplianceResult {
  /** Such as "standard credit note". */
  readonly label: string
  readonly passed: boolean
  readonly errors: readonly string[]
  readonly warnings: readonly string[]
}

/** What a certificate step tells of its certificate. Never its secret. */
export interface ZatcaStepData {
  readonly requestId?: number | string | null
  readonly binarySecurityToken?: string
  readonly tokenType?: string
  readonly dispositionMessage?: string
  readonly verification?: {
    readonly ok?: boolean
    readonly certificate?: Partial<ZatcaCertificateDescription> | null
    readonly warnings?: readonly string[]
    readonly problems?: readonly string[]
  }
  readonly compliance?: readonly ZatcaComplianceResult[]
  /** Of a renewal. */
  readonly expiresAt?: string | null
  readonly previousCertificate?: ZatcaCertificateDescription | null
}

/** A refused or failed step is an answer, not a failed request. */
export type ZatcaStepResult =
  | { readonly success: true; readonly data: ZatcaStepData }
  | { readonly success: false; readonly error: string; readonly data?: ZatcaStepData }

export type ZatcaJournalStep =
  'device.create' | 'csr.generate' | 'ccsid' | 'onboard' | 'compliance' | 'pcsid' | 'renew' | 'unlink'
export type ZatcaJournalOutcome = 'start' | 'ok' | 'fail' | 'refused'

export interface ZatcaJournalEntry {
  readonly id: number
  readonly at: string
  readonly deviceId: string | null
  /** A `ZatcaJournalStep`, or the whole action of a row that has another form. */
  readonly step: string
  readonly outcome: ZatcaJournalOutcome
  /** `environment` and `actor` ({ id, name }), each possibly null, then the fields of the step. */
  readonly detail: Readonly<Record<string, unknown>>
}
