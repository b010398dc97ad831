import {
  type ClearanceAnswer,
  clearInvoice,
  type GatewayFailure,
  isStandardSubType,
  type ReportingAnswer,
  reportInvoice,
  type SignedInvoice,
  type ZATCAClient,
} from '#main/einvoice/index.ts'

export type SignedArtefacts = Pick<SignedInvoice, 'invoiceHash' | 'uuid' | 'invoiceBase64'>

/** `accepted` means any 2xx status. The response is unchecked: it may be any JSON, or text. */
export type GatewayAttempt<Signed = SignedArtefacts> = {
  readonly type: 'clearance' | 'reporting'
  readonly signedInvoice: Signed
} & (
  | {
      readonly accepted: true
      readonly response: ClearanceAnswer | ReportingAnswer
      readonly httpStatus: number
    }
  | { readonly accepted: false; readonly error: GatewayFailure }
)

/** Standard invoices are cleared, simplified ones reported. */
export async function sendInvoice<Signed extends SignedArtefacts>(
  client: ZATCAClient,
  signedInvoice: Signed,
  subtype: string,
): Promise<GatewayAttempt<Signed>> {
  const { invoiceHash, uuid, invoiceBase64 } = signedInvoice
  const type = isStandardSubType(subtype) ? 'clearance' : 'reporting'
  const send = type === 'clearance' ? clearInvoice : reportInvoice
  const answer = await send(client.getEGS().getAPIClient(), { invoiceHash, uuid, invoice: invoiceBase64 })
  return answer.success
    ? { type, accepted: true, signedInvoice, response: answer.data, httpStatus: answer.status }
    : { type, accepted: false, signedInvoice, error: answer.error }
}
