import { addAbortListener } from 'node:events'
import { setImmediate } from 'node:timers/promises'
import type { ZatcaRetryRound } from '#contract/zatca-status.ts'
import type { Db } from '#main/runtime/index.ts'
import { getActiveDevices } from '../devices/device-records.ts'
import type { ZatcaManager } from '../devices/manager.ts'
import type { Issuance } from '../issuance/issuance.ts'
import type { Attempt } from '../issuance/outcome.ts'
import { dueSales } from './due-sales.ts'
import { countWaiting, waitingRecords } from './waiting-records.ts'

/** A round resends at most this many e-invoices, and issues at most as many missed ones. */
const LIMIT = 25

/** A round resends the waiting e-invoices, then issues those of the sales that have none. */
export class RetryRounds {
  readonly #db: Db
  readonly #manager: ZatcaManager
  readonly #issuance: Issuance
  /** Where the next round begins, so that invoices which never settle can't take all its places. */
  #afterIcv = 0

  constructor(db: Db, manager: ZatcaManager, issuance: Issuance) {
    this.#db = db
    this.#manager = manager
    this.#issuance = issuance
  }

  async run(signal: AbortSignal): Promise<ZatcaRetryRound> {
    const resends = await this.#resend(signal)
    const catchUps = resends.at(-1)?.isGatewayOut ? [] : await this.#catchUp(signal)
    return {
      resent: countHandled(resends),
      issued: countHandled(catchUps),
      stillPending: countWaiting(this.#db),
    }
  }

  async #resend(signal: AbortSignal): Promise<Attempt[]> {
    const senders = getActiveDevices(this.#db)
      .map(({ id }) => id)
      .filter(id => this.#manager.hasProductionCredentials(id))
    const records = waitingRecords(this.#db, senders, this.#afterIcv, LIMIT)
    const attempts = await inTurn(records, ({ id }) => this.#issuance.attemptRecord(id), signal)
    const leftSomeBehind = attempts.length === LIMIT && attempts.some(staysWaiting)
    this.#afterIcv = leftSomeBehind ? (records.at(-1)?.icv ?? 0) : 0
    return attempts
  }

  #catchUp(signal: AbortSignal): Promise<Attempt[]> {
    const saleIds = dueSales(this.#db, this.#manager, LIMIT)
    return inTurn(saleIds, id => this.#issuance.attemptSale(id), signal)
  }
}

const countHandled = (attempts: readonly Attempt[]): number =>
  attempts.filter(({ outcome }) => outcome.handled).length

const staysWaiting = ({ outcome, isGatewayOut }: Attempt): boolean =>
  !isGatewayOut && outcome.handled && outcome.status === 'submitted'

/** Ends with the first attempt that finds the gateway out. A shutdown doesn't wait for an answer. */
async function inTurn<Item>(
  items: readonly Item[],
  attemptOne: (item: Item) => Promise<Attempt>,
  signal: AbortSignal,
): Promise<Attempt[]> {
  const attempts: Attempt[] = []
  for (const item of items) {
    await setImmediate()
    signal.throwIfAborted()
    const aborted = Promise.withResolvers<never>()
    using _listener = addAbortListener(signal, () => aborted.reject(signal.reason))
    const attempt = await Promise.race([attemptOne(item), aborted.promise])
    attempts.push(attempt)
    if (attempt.isGatewayOut) break
  }
  return attempts
}
