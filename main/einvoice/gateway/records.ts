import { isJsonObject } from '#common/json-object.ts'
export interface InvoiceRequest {
  readonly invoiceHash: string
  readonly uuid: string
  /** Base64 of the signed XML. */
  readonly invoice: string
}

export interface ValidationMessage {
  readonly type: string
  readonly code: string | null
  readonly category: string | null
  readonly message: string
  readonly status: string
}

/** Onboarding errors have fewer fields than invoice errors. */
export type GatewayError = Partial<ValidationMessage> & { readonly message: string }

export interface ValidationResults {
  readonly infoMessages: readonly ValidationMessage[]
  readonly warningMessages: readonly ValidationMessage[]
  readonly errorMessages: readonly ValidationMessage[]
  readonly status: 'PASS' | 'WARNING' | 'ERROR'
}

export interface ComplianceCheckAnswer {
  readonly validationResults: ValidationResults
}

export interface ClearanceAnswer {
  readonly validationResults?: ValidationResults
  readonly clearanceStatus?: 'CLEARED' | 'NOT_CLEARED'
  /** Base64 of the XML with the authority's stamp. */
  readonly clearedInvoice?: string | null
}

export interface ReportingAnswer {
  readonly validationResults?: ValidationResults
  readonly reportingStatus?: 'REPORTED' | 'NOT_REPORTED'
}

/** Returns the fields of a JSON object; a response can also be any other JSON value, or text. */
export const fieldOf = (body: unknown, name: string): unknown => (isJsonObject(body) ? body[name] : undefined)

/** The entries of a list of errors, each with a text as its message; nothing where there is no list. */
export function errorListOf(body: unknown, name: string): GatewayError[] | undefined {
  const list = fieldOf(body, name)
  if (!Array.isArray(list)) return undefined
  return list.map(entry => {
    const fields = isJsonObject(entry) ? entry : { message: entry }
    return { ...fields, message: typeof fields.message === 'string' ? fields.message : '' }
  })
}

/** Such as "BR-KSA-37: Check the building number". */
export const errorText = ({ code, message }: GatewayError): string =>
  code && typeof code !== 'object' ? `${code}: ${message}` : message
