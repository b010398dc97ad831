/*
 * Sends an already signed invoice and turns the outcome into one flat record. The subtype picks
 * clearance or reporting, the client supplies the connection and the secrets to hide, and
 * `replyOf` maps success and failure to the same shape. A failure that the library returns becomes
 * data, not an exception. Nothing is signed or stored here.
 */
import {
  APIError,
  clearInvoice,
  type GatewayError,
  isStandardSubType,
  reportInvoice,
  type SignedInvoice,
  type TransportResult,
  type ZATCAClient,
} from '#main/einvoice/index.ts'
import { hideSecrets, secretsOf } from './hide-secrets.ts'

/**
 * The three fields that are sent, so a stored invoice can be sent again without the rest of
 * `SignedInvoice`.
 */
export type SignedArtefacts = Pick<SignedInvoice, 'invoiceHash' | 'uuid' | 'invoiceBase64'>

export interface GatewayReply {
  /** 0 when no answer came; null when nothing was sent. */
  readonly httpStatus: number | null
  /** Unchecked: it may be any JSON, or text. */
  readonly body?: unknown
  /** Absent with any 2xx status. */
  readonly error?: string
  readonly errors?: readonly GatewayError[]
}

export interface GatewayAttempt<Signed = SignedArtefacts> extends GatewayReply {
  readonly type: 'clearance' | 'reporting'
  readonly signedInvoice: Signed
}

/** Standard invoices are cleared, simplified ones reported. */
export const submissionTypeOf = (subtype: string): GatewayAttempt['type'] =>
  isStandardSubType(subtype) ? 'clearance' : 'reporting'

export async function sendInvoice<Signed extends SignedArtefacts>(
  client: ZATCAClient,
  signedInvoice: Signed,
  subtype: string,
): Promise<GatewayAttempt<Signed>> {
  const { invoiceHash, uuid, invoiceBase64 } = signedInvoice
  const egs = client.getEGS()
  const type = submissionTypeOf(subtype)
  const send = type === 'clearance' ? clearInvoice : reportInvoice
  const answer = await send(egs.getAPIClient(), { invoiceHash, uuid, invoice: invoiceBase64 })
  // Secrets are hidden in the reply alone; the signed invoice is handed back as it came.
  return { type, signedInvoice, ...hideSecrets(secretsOf(egs.getState()), replyOf(answer)) }
}

function replyOf(answer: TransportResult): GatewayReply {
  if (answer.success) return { httpStatus: answer.status, body: answer.data }
  const { error } = answer
  // An `APIError` with status 400 keeps its 400, body and error list; any other error leaves a
  // null status and its message.
  return error instanceof APIError
    ? { httpStatus: error.statusCode, body: error.response, error: error.message, errors: error.zatcaErrors }
    : { httpStatus: null, error: error.message }
}
