/*
 * Gathers the portal's status from the database, the gateway address and the manager. The address
 * is judged first, because its problem is reported with or without a device. Without a device the
 * answer ends there with empty figures; otherwise the configuration, certificate, counts and key
 * problem are looked up for that device.
 */
import type { ZatcaStatus } from '#contract/zatca-status.ts'
import { configuredGatewayUrl, environmentAddress, type GatewayOptions } from '#main/einvoice/index.ts'
import type { Reader } from '#main/runtime/index.ts'
import { activeCertificates } from '../devices/certificates/certificate-records.ts'
import { certificateExpiryFromToken } from '../devices/certificates/certificate-token.ts'
import { findConfig, findLegacyConfig, type ZatcaConfigurationRow } from '../devices/configuration.ts'
import { getActiveDevice } from '../devices/device-records.ts'
import type { ZatcaManager } from '../devices/manager.ts'
import { invoiceStats } from './invoice-stats.ts'

/**
 * Characters of the certificate's token that are shown. The dots are added to a shorter token as
 * well.
 */
const SHOWN_OF_TOKEN = 80

/** What the portal shows of the device in use. */
export async function zatcaStatus(
  db: Reader,
  manager: ZatcaManager,
  gateway?: GatewayOptions,
): Promise<ZatcaStatus> {
  // With `??`, a gateway address that is given but empty stays empty and is reported as "not_set";
  // the configured one doesn't replace it.
  const gatewayProblem = gatewayProblemOf(gateway?.baseUrl ?? configuredGatewayUrl())
  const device = getActiveDevice(db)
  if (!device)
    return {
      device: null,
      config: configSummary(findLegacyConfig(db)),
      certificate: null,
      stats: { totalInvoices: 0, pending: 0, lastInvoiceAt: null },
      gatewayProblem,
      keyProblem: null,
    }
  // Columns are picked by name, so one added to the table doesn't reach the portal by itself.
  const { id, egsSerialNumber, environment, currentIcv, lastPih, commonName } = device
  return {
    device: { id, egsSerialNumber, environment, currentIcv, lastPih, commonName },
    config: configSummary(findConfig(db, environment)),
    certificate: certificateSummary(db, id),
    stats: await invoiceStats(db, id),
    gatewayProblem,
    keyProblem: manager.keyProblemOf(id),
  }
}

function gatewayProblemOf(baseUrl: string): ZatcaStatus['gatewayProblem'] {
  if (!baseUrl) return 'not_set'
  // Tried for production whatever the device's environment is, so a shop without a device gets an
  // answer too.
  return environmentAddress(baseUrl, 'production').success ? null : 'invalid'
}

function configSummary(config: ZatcaConfigurationRow | undefined): ZatcaStatus['config'] {
  if (!config) return null
  const { environment, vatNumber, isEnabled, invoiceTypes } = config
  return { environment, vatNumber, isEnabled, invoiceTypes }
}

function certificateSummary(db: Reader, deviceId: string): ZatcaStatus['certificate'] {
  // Takes the first row, so it relies on the order in which the records are returned.
  const [newest] = activeCertificates(db, deviceId)
  if (!newest) return null
  const { type, binarySecurityToken: token, expiresAt, createdAt } = newest
  return {
    type,
    binarySecurityToken: `${token.slice(0, SHOWN_OF_TOKEN)}...`,
    expiresAt: expiresAt ?? certificateExpiryFromToken(token),
    createdAt,
  }
}
