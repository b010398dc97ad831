/*
 * Decides where diagnostics are uploaded and which scope marks them. The environment selects one
 * of two forms: a hosted workspace sends to an internal address on its own machine with a token, a
 * desktop device to the central server with its key. Both forms build the scope through the same
 * helpers, so that stored records can be matched to the destination.
 */
import { assertSecureBaseUrl, type BackendConfig } from '../backend-config.ts'
import type { DeliveryScope } from './diagnostic-store.ts'
import type { DiagnosticDestination } from './diagnostic-uploader.ts'

/** The device as the central server knows it. */
export interface RegisteredDevice {
  readonly companyId: string
  readonly deviceId: string
  readonly apiKey: string
}

export interface DeliveryOptions {
  /** Only an installed build sends anything. */
  readonly production: boolean
  readonly backend: BackendConfig
  /** Called for every log entry, so it has to be cheap. */
  readonly readDeviceKey: () => RegisteredDevice | undefined
  readonly environment: Readonly<Record<string, string | undefined>>
}

const isCloud = ({ environment }: DeliveryOptions): boolean => environment.KOLVEN_CLOUD === '1'
const tenantScope = (tenant: string): string => `cloud:${tenant}`
const deviceScope = ({ companyId, deviceId }: RegisteredDevice): string => `desktop:${companyId}:${deviceId}`

export function deliveryScopeOf(options: DeliveryOptions): DeliveryScope {
  const tenant = options.environment.KOLVEN_TENANT_ID
  if (isCloud(options)) return () => (tenant ? tenantScope(tenant) : undefined)
  // The device is looked up again at each call, so one registered after the start gets its scope
  // without a new function.
  return () => {
    const device = options.readDeviceKey()
    return device && deviceScope(device)
  }
}

export function destinationOf(options: DeliveryOptions): DiagnosticDestination | undefined {
  if (!options.production) return undefined
  return isCloud(options) ? hostingDestination(options) : serverDestination(options)
}

function hostingDestination({ environment }: DeliveryOptions): DiagnosticDestination | undefined {
  // URL.parse gives null instead of throwing on an address it can't read, which then ends as no
  // destination.
  const url = URL.parse(environment.KOLVEN_DIAGNOSTICS_URL ?? '')
  // The parser has already resolved dot segments: /internal/diagnostics/../x arrives here as
  // /internal/x and fails the prefix test.
  const isInternal =
    url?.protocol === 'http:' &&
    url.hostname === '127.0.0.1' &&
    url.pathname.startsWith('/internal/diagnostics/')
  if (!isInternal) return undefined
  return {
    url: url.href,
    headers: { Authorization: `Bearer ${environment.KOLVEN_WORKSPACE_TOKEN ?? ''}` },
    scope: tenantScope(environment.KOLVEN_TENANT_ID ?? ''),
  }
}

function serverDestination(options: DeliveryOptions): DiagnosticDestination | undefined {
  const device = options.readDeviceKey()
  if (!device) return undefined
  assertSecureBaseUrl(options.backend, options.environment)
  if (options.backend.baseUrl === '') return undefined
  return {
    url: `${options.backend.baseUrl}/api/v1/diagnostics/ingest.php`,
    headers: { 'X-Device-Key': device.apiKey },
    scope: deviceScope(device),
  }
}
