/*
 * Builds the e-invoicing services over one database and returns them as one object. A single
 * ZatcaManager is created first and handed to the services that deal with devices, so they all
 * work on the same instance. The chain of invoices is reconciled before any service is handed out.
 * Services with steps of their own are objects built once, while the plain questions are functions
 * that query the database again at each call.
 */
import type { ZatcaMonitorQuery } from '#contract/zatca-monitor.ts'
import type { SecureStorage } from '#host/desktop-host.ts'
import { type GatewayOptions, warmUp } from '#main/einvoice/index.ts'
import { attempt, type BackgroundJobs, type Db } from '#main/runtime/index.ts'
import { type ArchiveOptions, ArchiveService } from './archive/archive-service.ts'
import { getActiveDevice } from './devices/device-records.ts'
import { isApartFromKeys } from './devices/is-apart-from-keys.ts'
import { ZatcaManager } from './devices/manager.ts'
import type { OnUnknownEInvoices } from './devices/reconcile.ts'
import { DeviceStateFiles } from './devices/state-files.ts'
import { Issuance } from './issuance/issuance.ts'
import { createIssuanceLock } from './issuance/issuance-lock.ts'
import { zatcaMonitor, zatcaMonitorDetail } from './monitor/monitor.ts'
import { CertificateSteps } from './onboarding/certificate-steps.ts'
import { DeviceSetup } from './onboarding/device-setup.ts'
import { GivenInvoices } from './onboarding/given-invoices.ts'
import { readJournal } from './onboarding/journal.ts'
import { zatcaAlerts } from './retry/alerts.ts'
import { RetryRounds } from './retry/retry-rounds.ts'
import { RetryWorker } from './retry/retry-worker.ts'
import { newestInvoices, newestQueueRows } from './status/newest-rows.ts'
import { zatcaStatus } from './status/status.ts'

export interface EInvoicingOptions extends ArchiveOptions {
  readonly jobs: BackgroundJobs
  /** Absent: the deployment's address. */
  readonly zatcaGateway?: GatewayOptions
  /** The devices' state files are in its folder "zatca", which the store and the café share. */
  readonly userDataFolder?: string
  /** Absent or unavailable: a key file beside the state files encrypts them. */
  readonly secureStorage?: SecureStorage
  /** Goes into the serial number of a new device. */
  readonly appVersion?: string
  /** The numbers of their invoices are lost too. */
  readonly onUnknownEInvoices?: OnUnknownEInvoices
}

/**
 * Derived from the returned object, so a service added there is in the type without further work.
 */
export type EInvoicingServices = ReturnType<typeof createEInvoicingServices>

export function createEInvoicingServices(db: Db, options: EInvoicingOptions) {
  // The defaults reach only what is built from these names. The archive gets `options` itself,
  // where an absent folder is still absent.
  const { zatcaGateway, userDataFolder = '.data', secureStorage, appVersion = 'unknown' } = options
  const manager = new ZatcaManager(
    db,
    new DeviceStateFiles(userDataFolder, secureStorage),
    appVersion,
    zatcaGateway,
    options.onUnknownEInvoices,
  )
  attempt('zatca-chain-reconcile', () => manager.reconcileChainFromSecureStore())
  // now, while nobody sells yet; a shop without a device never needs it
  if (getActiveDevice(db)) warmUp()
  // Issuance, the certificate steps and the given invoices must get this same lock. With a lock
  // for each, they would no longer wait for one another.
  const withIssuanceLock = createIssuanceLock()
  const issuance = new Issuance(db, manager, withIssuanceLock)
  return {
    manager,
    // The device is looked up at each call, so the answer follows a device that is set up or
    // replaced while the program runs.
    canSign: () => manager.hasProductionCredentials(getActiveDevice(db)?.id ?? ''),
    isApartFromKeys: () => isApartFromKeys(db, manager),
    issuance,
    retry: new RetryWorker(new RetryRounds(db, manager, issuance), options.jobs),
    alerts: () => zatcaAlerts(db, manager),
    setup: new DeviceSetup(db, manager),
    steps: new CertificateSteps(db, manager, withIssuanceLock),
    givenInvoices: new GivenInvoices(db, manager, withIssuanceLock),
    // An absent gateway is passed on as absent: the status then asks for the configured address
    // itself.
    status: () => zatcaStatus(db, manager, zatcaGateway),
    onboardingLog: () => readJournal(db),
    invoices: () => newestInvoices(db),
    queue: () => newestQueueRows(db),
    monitor: (query: ZatcaMonitorQuery) => zatcaMonitor(db, manager, query),
    monitorDetail: (id: string) => zatcaMonitorDetail(db, manager, id),
    archive: new ArchiveService(db, options),
  }
}
