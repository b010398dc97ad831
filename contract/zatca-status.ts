// What the portal reads of the device and its e-invoices.

export interface ZatcaStatus {
  /** The newest active one. */
  readonly device: {
    readonly id: string
    readonly egsSerialNumber: string
    readonly environment: string
    readonly currentIcv: number
    readonly lastPih: string | null
    readonly commonName: string
  } | null
  readonly config: {
    readonly environment: string
    readonly vatNumber: string
    readonly isEnabled: boolean
    readonly invoiceTypes: string
  } | null
  readonly certificate: {
    readonly type: 'compliance' | 'production'
    /** Only its beginning. */
    readonly binarySecurityToken: string
    readonly expiresAt: string | null
    readonly createdAt: string
  } | null
  readonly stats: {
    readonly totalInvoices: number
    readonly pending: number
    readonly lastInvoiceAt: string | null
  }
  /** Without a usable address of the gateway no step can reach the tax authority; null when there is one. */
  readonly gatewayProblem: 'not_set' | 'invalid' | null
  readonly keyProblem: ZatcaKeyProblem | null
}

/**
 * Why the device signs nothing, whatever its certificate says. Lost keys are damaged or stayed on another computer, and
 * this one has to be onboarded anew. Locked ones come back with the master key. Unreadable ones may, with the disk.
 */
export type ZatcaKeyProblem = 'lost' | 'locked' | 'unreadable'

type ZatcaInvoiceState = 'pending' | 'submitted' | 'accepted' | 'rejected' | 'failed'

/** An e-invoice as it is stored, without its documents and snapshots. */
export interface ZatcaInvoiceRow {
  readonly id: string
  readonly saleId: string
  readonly deviceId: string
  readonly uuid: string
  readonly icv: number
  readonly pih: string
  readonly invoiceType: string
  readonly invoiceSubtype: string
  readonly status: ZatcaInvoiceState
  readonly issuedAt: string
  readonly createdAt: string
  readonly xmlHash: string
  readonly qrBase64: string
}

export interface ZatcaQueueRow {
  readonly id: string
  readonly invoiceId: string
  readonly retryCount: number
  readonly createdAt: string
  readonly invoice: ZatcaInvoiceRow | null
}

/** What became of an attempt to issue or resend an e-invoice. Nothing is written when it wasn't handled. */
export type ZatcaProcessingOutcome =
  | { readonly handled: false; readonly reason: string }
  | {
      readonly handled: true
      readonly status: ZatcaInvoiceState
      readonly invoiceId: string
      readonly icv: number
      readonly accepted: boolean
    }

export interface ZatcaRetryRound {
  readonly resent: number
  readonly issued: number
  readonly stillPending: number
}
