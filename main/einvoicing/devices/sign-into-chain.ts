import { INITIAL_PREVIOUS_HASH, type InvoiceDraft, type SignedInvoice } from '#main/einvoice/index.ts'
import type { Db, Tx } from '#main/runtime/index.ts'
import type { DeviceClients } from './device-clients.ts'
import { advanceChain, type ChainLink, loadDevice, nextLinkOf } from './device-records.ts'
import { DEVICE_NOT_FOUND, failed, type Operation } from './operation.ts'

/** Runs in the transaction that moves the device's counter. If it throws, that counter stays free. */
export type WriteRecord<Written> = (tx: Tx, signed: SignedInvoice, link: ChainLink) => Written

/** Signs the invoice as the device's next one: the counter and previous hash that it came with are replaced. */
export async function signIntoChain<Written>(
  db: Db,
  clients: DeviceClients,
  deviceId: string,
  invoice: InvoiceDraft,
  writeRecord: WriteRecord<Written>,
): Promise<Operation<Written>> {
  const device = loadDevice(db, deviceId)
  if (!device) return DEVICE_NOT_FOUND
  const client = clients.restore(device)
  // read again: restoring the client can move the row forward
  const link = nextLinkOf(loadDevice(db, deviceId) ?? device)
  const signed = await client.sign({
    ...invoice,
    invoiceCounterValue: link.icv,
    previousInvoiceHash: link.pih || INITIAL_PREVIOUS_HASH,
  })
  if (!signed.success) return failed(signed.error.message)
  try {
    return db.transaction(tx => {
      advanceChain(tx, deviceId, link, signed.data.invoiceHash)
      // the invoice stands even if this fails; the next signing or start writes the file again
      tx.afterCommit(() => clients.persist(deviceId, client))
      return { success: true, data: writeRecord(tx, signed.data, link) } as const
    })
  } catch (failure) {
    clients.followRow(deviceId, client)
    throw failure
  }
}
