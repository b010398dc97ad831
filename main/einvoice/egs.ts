import { isJsonObject } from '#common/json-object.ts'
import { toBase64 } from './base64.ts'
import { generateCSR } from './certificates/csr.ts'
import type { CSRInput } from './certificates/csr-input.ts'
import { generateKeyPair, type KeyPair } from './certificates/key-pair.ts'
import type { EGSState, EGSUnitInfo } from './egs-records.ts'
import type { ZATCAEnvironment } from './environment.ts'
import { APIError, ConfigurationError } from './errors.ts'
import { type GatewayOptions, ZATCAAPIClient } from './gateway/api-client.ts'
import {
  checkInvoiceCompliance,
  issueComplianceCSID,
  issueProductionCSID,
  renewProductionCSID,
} from './gateway/calls.ts'
import type { CSID } from './gateway/csid-response.ts'
import { configuredGatewayUrl } from './gateway/gateway-address.ts'
import { fieldOf, type ValidationResults } from './gateway/records.ts'
import { fail, type Result, succeed } from './result.ts'
import type { Credentials } from './signing/sign-invoice.ts'
import { trace } from './trace.ts'

type Pair = Omit<Credentials, 'privateKey'>

/**
 * One invoicing device as the tax authority knows it: its key, its request and its two certificates.
 * Only a call that succeeds changes it, and saving its state is up to the caller.
 */
export class EGS {
  readonly #unitInfo: EGSUnitInfo
  readonly #env: ZATCAEnvironment
  readonly #gateway: GatewayOptions
  readonly #client: ZATCAAPIClient
  #state: EGSState = {}

  constructor(unitInfo: EGSUnitInfo, env: ZATCAEnvironment = 'sandbox', gateway: GatewayOptions = {}) {
    trace('EGS', `Constructor - env: ${env} vatNumber: ${unitInfo.vatNumber}`)
    this.#unitInfo = { ...unitInfo }
    this.#env = env
    this.#gateway = { ...gateway, baseUrl: gateway.baseUrl ?? configuredGatewayUrl() }
    this.#client = new ZATCAAPIClient({ ...this.#gateway, env })
    trace('EGS', 'Constructor completed')
  }

  getState(): EGSState {
    return { ...this.#state }
  }

  setState(state: EGSState): void {
    this.#state = { ...this.#state, ...state }
    this.applyCredentialsToClient()
  }

  applyCredentialsToClient(): void {
    const pair = this.#pair('production') ?? this.#pair('compliance')
    if (pair) this.#client.updateCredentials(pair.certificate, pair.secret)
  }

  /** Nothing while the device is not onboarded. */
  getCredentials(): Credentials | undefined {
    return this.#credentials('production')
  }

  getComplianceCredentials(): Credentials | undefined {
    return this.#credentials('compliance')
  }

  getAPIClient(): ZATCAAPIClient {
    return this.#client
  }

  getUnitInfo(): EGSUnitInfo {
    return { ...this.#unitInfo }
  }

  getEnvironment(): ZATCAEnvironment {
    return this.#env
  }

  buildCSRInput(solutionName: string): CSRInput {
    const unit = this.#unitInfo
    return {
      commonName: unit.commonName,
      organizationName: unit.organizationName,
      organizationUnit: unit.branchName,
      countryCode: unit.countryCode,
      egsSerialNumber: `1-${solutionName}|2-${unit.model || solutionName}|3-${unit.uuid}`,
      vatNumber: unit.vatNumber,
      invoiceType: unit.invoiceType,
      location: unit.location,
      industry: unit.branchIndustry,
    }
  }

  /** Only for a unit without a certificate: the ones it has would not fit the new key. */
  generateKeysAndCSR(solutionName: string): Result<{ privateKey: string; csr: string }> {
    const report = (step: string) => trace('EGS', `generateKeysAndCSR - ${step}`)
    report('START')
    const fresh = this.#freshKeyAndRequest(solutionName, report)
    if (!fresh.success) return fresh
    this.setState(fresh.data)
    report('State updated')
    return succeed({ privateKey: fresh.data.privateKey, csr: fresh.data.csr })
  }

  ensureCSRForCurrentKey(solutionName: string): Result<{ csr: string; reusedKey: boolean }> {
    const { privateKey } = this.#state
    if (!privateKey) {
      const fresh = this.generateKeysAndCSR(solutionName)
      return fresh.success ? succeed({ csr: fresh.data.csr, reusedKey: false }) : fresh
    }
    const request = generateCSR(this.buildCSRInput(solutionName), privateKey, this.#env)
    if (!request.success) return request
    this.setState({ csr: request.data.base64 })
    return succeed({ csr: request.data.base64, reusedKey: true })
  }

  async issueComplianceCertificate(otp: string): Promise<Result<CSID>> {
    const { csr } = this.#state
    if (!csr) return fail(new ConfigurationError('CSR not generated. Call generateKeysAndCSR() first.'))
    const issued = await issueComplianceCSID(this.#client, csr, otp)
    if (!issued.success) return issued
    const { binarySecurityToken, secret, requestId } = issued.data
    this.setState({
      complianceCertificate: binarySecurityToken,
      complianceSecret: secret,
      complianceRequestId: requestId,
    })
    return issued
  }

  async checkInvoiceCompliance(
    signedXml: string,
    invoiceHash: string,
    uuid: string,
  ): Promise<Result<ValidationResults>> {
    const client = this.#complianceClient()
    if (!client.success) return client
    const answer = await checkInvoiceCompliance(client.data, {
      invoiceHash,
      uuid,
      invoice: toBase64(signedXml),
    })
    if (!answer.success) return answer
    // an answer without a verdict must not count as a passed check
    if (!isJsonObject(fieldOf(answer.data, 'validationResults')))
      return fail(
        new APIError('compliance check response missing validationResults', answer.status, answer.data),
      )
    return succeed(answer.data.validationResults)
  }

  async issueProductionCertificate(): Promise<Result<CSID>> {
    const { complianceRequestId } = this.#state
    if (!complianceRequestId)
      return fail(new ConfigurationError('Compliance request ID missing. Issue a compliance CSID first.'))
    const client = this.#complianceClient()
    if (!client.success) return client
    const issued = await issueProductionCSID(client.data, complianceRequestId)
    if (issued.success) this.setState(productionPair(issued.data))
    return issued
  }

  /** The old key and certificate stay in use until the gateway has issued the new one. */
  async renewCertificate(otp: string, solutionName: string): Promise<Result<CSID>> {
    if (!this.#pair('production'))
      return fail(new ConfigurationError('Production credentials required for renewal.'))
    const fresh = this.#freshKeyAndRequest(solutionName)
    if (!fresh.success) return fresh
    const issued = await renewProductionCSID(this.#client, fresh.data.csr, otp)
    if (issued.success) this.setState({ ...fresh.data, ...productionPair(issued.data) })
    return issued
  }

  #freshKeyAndRequest(
    solutionName: string,
    report?: (step: string) => void,
  ): Result<KeyPair & { csr: string }> {
    const keys = generateKeyPair()
    report?.(keys.success ? 'Keys generated successfully' : `Key generation failed: ${keys.error.message}`)
    if (!keys.success) return keys
    const request = generateCSR(this.buildCSRInput(solutionName), keys.data.privateKey, this.#env)
    report?.(
      request.success ? 'CSR generated successfully' : `CSR generation failed: ${request.error.message}`,
    )
    return request.success ? succeed({ ...keys.data, csr: request.data.base64 }) : request
  }

  /** A separate API client: the unit's own may hold the production credentials. */
  #complianceClient(): Result<ZATCAAPIClient> {
    const pair = this.#pair('compliance')
    if (!pair)
      return fail(new ConfigurationError('Compliance credentials missing. Issue a compliance CSID first.'))
    return succeed(new ZATCAAPIClient({ ...this.#gateway, ...pair, env: this.#env }))
  }

  #pair(kind: 'compliance' | 'production'): Pair | undefined {
    const certificate = this.#state[`${kind}Certificate`]
    const secret = this.#state[`${kind}Secret`]
    return certificate && secret ? { certificate, secret } : undefined
  }

  #credentials(kind: 'compliance' | 'production'): Credentials | undefined {
    const pair = this.#pair(kind)
    const { privateKey } = this.#state
    return pair && privateKey ? { ...pair, privateKey } : undefined
  }
}

const productionPair = ({ binarySecurityToken, secret }: CSID): EGSState => ({
  productionCertificate: binarySecurityToken,
  productionSecret: secret,
})
