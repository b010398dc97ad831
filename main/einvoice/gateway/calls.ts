/*
 * The gateway's operations, each a single request through the client. The calls that obtain a
 * certificate pass their answer through csidIn(), so they succeed only with a usable id, token and
 * secret; the invoice calls return the answer as it came. None of them stores the issued pair in
 * the client: the caller does that with updateCredentials() before the next authenticated call.
 */
import { type Result, succeed } from '../result.ts'
import type { GatewayFailure, TransportResult, ZATCAAPIClient } from './api-client.ts'
import { type CSID, type CSIDSource, parseCsidResponse } from './csid-response.ts'
import type { ClearanceAnswer, ComplianceCheckAnswer, InvoiceRequest, ReportingAnswer } from './records.ts'

type Issued = Result<CSID, GatewayFailure>

export async function issueComplianceCSID(client: ZATCAAPIClient, csr: string, otp: string): Promise<Issued> {
  // Sent without credentials, because this call is what yields the first pair; the one-time
  // password goes in its place.
  const answer = await client.post('/compliance', { csr }, { headers: { OTP: otp }, authenticated: false })
  const issued = csidIn(answer, 'compliance')
  if (!issued.success) return issued
  const { requestId, binarySecurityToken, secret } = issued.data
  return succeed({ requestId, binarySecurityToken, secret })
}

export const issueProductionCSID = async (
  client: ZATCAAPIClient,
  complianceRequestId: number,
): Promise<Issued> =>
  csidIn(
    await client.post('/production/csids', { compliance_request_id: String(complianceRequestId) }),
    'production',
  )

/**
 * Unlike the first issue, this needs the client's current credentials as well as a one-time
 * password.
 */
export const renewProductionCSID = async (
  client: ZATCAAPIClient,
  csr: string,
  otp: string,
): Promise<Issued> =>
  csidIn(await client.patch('/production/csids', { csr }, { headers: { OTP: otp } }), 'renewal')

export const checkInvoiceCompliance = (client: ZATCAAPIClient, request: InvoiceRequest) =>
  client.post<ComplianceCheckAnswer>('/compliance/invoices', request)

export const clearInvoice = (client: ZATCAAPIClient, request: InvoiceRequest) =>
  client.post<ClearanceAnswer>('/invoices/clearance/single', request, {
    headers: { 'Clearance-Status': '1' },
  })

export const reportInvoice = (client: ZATCAAPIClient, request: InvoiceRequest) =>
  client.post<ReportingAnswer>('/invoices/reporting/single', request)

/**
 * A failed request passes through unchanged, while a 2xx answer can still fail here if its fields
 * don't parse.
 */
const csidIn = (answer: TransportResult, source: CSIDSource): Issued =>
  answer.success ? parseCsidResponse(answer.data, source) : answer
