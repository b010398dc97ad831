import { setImmediate } from 'node:timers/promises'
import type { ZatcaProcessingOutcome } from '#contract/zatca-status.ts'
import { type Db, recordZatcaTrace } from '#main/runtime/index.ts'
import type { ZatcaManager } from '../devices/manager.ts'
import { findRecord, UNSIGNED } from './invoice-records.ts'
import type { WithIssuanceLock } from './issuance-lock.ts'
import { issueInvoice } from './issue-invoice.ts'
import { type Attempt, handled, notHandled } from './outcome.ts'
import { submitOnce } from './submit-once.ts'

/** Turns completed sales into signed e-invoices and sends them. The gateway is called outside the lock. */
export class Issuance {
  readonly #db: Db
  readonly #manager: ZatcaManager
  readonly #withLock: WithIssuanceLock

  constructor(db: Db, manager: ZatcaManager, withLock: WithIssuanceLock) {
    this.#db = db
    this.#manager = manager
    this.#withLock = withLock
  }

  /** Issues the sale's e-invoice if it has none, and sends it once if it is waiting. */
  async processSaleForZatca(saleId: string): Promise<ZatcaProcessingOutcome> {
    return (await this.attemptSale(saleId)).outcome
  }

  async resendZatcaInvoice(recordId: string): Promise<ZatcaProcessingOutcome> {
    return (await this.attemptRecord(recordId)).outcome
  }

  async attemptSale(saleId: string): Promise<Attempt> {
    const issued = await this.#withLock(async () => {
      await setImmediate() // the register gets its answer first, and other requests run in between
      recordZatcaTrace('SALE_CREATED', { saleId })
      return issueInvoice(this.#db, this.#manager, saleId)
    })
    if ('outcome' in issued) return issued
    const { record } = issued
    if (record.status !== 'submitted') return { outcome: handled(record, record.status) }
    return submitOnce(this.#db, this.#manager, record)
  }

  async attemptRecord(recordId: string): Promise<Attempt> {
    const record = findRecord(this.#db, recordId)
    if (!record) return { outcome: notHandled('not_found') }
    if (record.xmlHash === UNSIGNED) return { outcome: notHandled('not_signed') }
    if (record.status !== 'submitted') return { outcome: notHandled(`status_${record.status}`) }
    return submitOnce(this.#db, this.#manager, record)
  }
}
