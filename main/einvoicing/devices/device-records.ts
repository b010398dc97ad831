import { desc, eq } from 'drizzle-orm'
import { findRow, prepared, type Reader, type Tx, updateRow } from '#main/runtime/index.ts'
import { zatcaDevices } from '../tables.ts'

export type ZatcaDeviceRow = typeof zatcaDevices.$inferSelect

/** An invoice's place in its device's chain. */
export interface ChainLink {
  readonly icv: number
  /** The hash of the invoice before; empty for the device's first. */
  readonly pih: string
}

// by `seq` and not by time: the clock may have been set back
const selectActive = prepared(db =>
  db.select().from(zatcaDevices).where(eq(zatcaDevices.isActive, true)).orderBy(desc(zatcaDevices.seq)),
)

export const loadDevice = (db: Reader, deviceId: string): ZatcaDeviceRow | undefined =>
  findRow(db, zatcaDevices, deviceId)

/** Newest first. Creating a device leaves the older ones active. */
export const getActiveDevices = (db: Reader): ZatcaDeviceRow[] => selectActive.all(db)

export const getUnlinkedDevices = (db: Reader): ZatcaDeviceRow[] =>
  db.select().from(zatcaDevices).where(eq(zatcaDevices.isActive, false)).all()

/** The device that issues the shop's e-invoices. */
export const getActiveDevice = (db: Reader): ZatcaDeviceRow | undefined => selectActive.get(db)

export const nextLinkOf = ({ currentIcv, lastPih }: ZatcaDeviceRow): ChainLink => ({
  icv: currentIcv + 1,
  pih: lastPih ?? '',
})

/** Fails if another invoice has taken that place since it was read, or the device has been unlinked. */
export function advanceChain(tx: Tx, deviceId: string, { icv }: ChainLink, invoiceHash: string): void {
  const device = loadDevice(tx, deviceId)
  // the state file is written after this commit, and would bring the deleted secrets back
  if (!device?.isActive) throw new Error(`Device ${deviceId} was unlinked while it signed`)
  if (device.currentIcv !== icv - 1)
    throw new Error(`The invoice counter ${icv} of device ${deviceId} is already taken`)
  updateRow(tx, zatcaDevices, deviceId, { currentIcv: icv, lastPih: invoiceHash })
}
