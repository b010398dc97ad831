import type { ZatcaMonitorQuery } from '#contract/zatca-monitor.ts'
import type { SecureStorage } from '#host/desktop-host.ts'
import type { GatewayOptions } from '#main/einvoice/index.ts'
import { attempt, type Db } from '#main/runtime/index.ts'
import { type ArchiveOptions, ArchiveService } from './archive/archive-service.ts'
import { ZatcaManager } from './devices/manager.ts'
import { DeviceStateFiles } from './devices/state-files.ts'
import { zatcaMonitor, zatcaMonitorDetail } from './monitor/monitor.ts'

export interface EInvoicingOptions extends ArchiveOptions {
  /** Absent: the deployment's address. */
  readonly zatcaGateway?: GatewayOptions
  /** The devices' state files are in its folder "zatca", which the store and the café share. */
  readonly userDataFolder?: string
  /** Absent or unavailable: a key file beside the state files encrypts them. */
  readonly secureStorage?: SecureStorage
  /** Goes into the serial number of a new device. */
  readonly appVersion?: string
}

export type EInvoicingServices = ReturnType<typeof createEInvoicingServices>

export function createEInvoicingServices(db: Db, options: EInvoicingOptions) {
  const { zatcaGateway, userDataFolder = '.data', secureStorage, appVersion = 'unknown' } = options
  const manager = new ZatcaManager(
    db,
    new DeviceStateFiles(userDataFolder, secureStorage),
    appVersion,
    zatcaGateway,
  )
  attempt('zatca-chain-reconcile', () => manager.reconcileChainFromSecureStore())
  return {
    manager,
    monitor: (query: ZatcaMonitorQuery) => zatcaMonitor(db, query),
    monitorDetail: (id: string) => zatcaMonitorDetail(db, id),
    archive: new ArchiveService(db, options),
  }
}
