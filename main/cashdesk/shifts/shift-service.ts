/*
 * Takes a cashier's shift from its start to its end and answers questions about it. Starting,
 * ending and changing the settings each run in one transaction together with their audit entry; a
 * start and an end also queue an event for syncing. The end sums the sales, compares expected with
 * counted cash, closes the row, and only then explains the difference. Readings go to the helpers
 * beside it, which work on the same database handle.
 */
import { toCents } from '#common/decimal.ts'
import type { AuthenticatedUser } from '#contract/access.ts'
import { refusal } from '#contract/domain-error.ts'
import { cashMessages } from '#contract/messages/cash-messages.ts'
import type {
  EndShiftInput,
  SafeShiftSummary,
  ShiftListQuery,
  ShiftListResult,
  ShiftReportSummary,
  ShiftSettingsSummary,
  ShiftStatusSummary,
  StartShiftInput,
  UpdateShiftSettingsInput,
} from '#contract/shifts.ts'
import { recordChange } from '#main/access/index.ts'
import {
  type Db,
  enqueueSyncEvent,
  findRow,
  insertRow,
  isoNow,
  keepAnswer,
  mustExist,
  newId,
  type Tx,
  updateRow,
} from '#main/runtime/index.ts'
import { ONLY_ROW } from '#main/settings/tables.ts'
import { shiftSettings, shifts } from '../tables.ts'
import { explainCount } from './explain-count.ts'
import { openShiftIdOf } from './shift-for-sale.ts'
import { buildShiftPayload } from './shift-payload.ts'
import { shiftReport } from './shift-report.ts'
import { computeShiftSalesMetrics } from './shift-sales.ts'
import { readShiftSettings } from './shift-settings.ts'
import { listShifts, liveShift, storedShift } from './shift-summaries.ts'

/** Each cashier's time at the till. A shift counts the cash of its sales, and knows nothing of the drawer's sessions. */
export class ShiftService {
  readonly #db: Db

  constructor(db: Db) {
    this.#db = db
  }

  async status(actor: AuthenticatedUser): Promise<ShiftStatusSummary> {
    const shiftId = openShiftIdOf(this.#db, actor)
    return { settings: this.getSettings(), currentShift: shiftId ? await this.get(shiftId) : null }
  }

  start({ openingCash, ...fields }: StartShiftInput, actor: AuthenticatedUser): SafeShiftSummary {
    return this.#db.transaction(tx => {
      // Checked in the transaction that inserts the row, so a cashier can't get a second open
      // shift in between.
      if (openShiftIdOf(tx, actor)) throw refusal(cashMessages.shiftOpen)
      const id = newId()
      const opening = { openingCashCents: toCents(openingCash) }
      insertRow(tx, shifts, { ...fields, ...opening, id, cashierUserId: actor.id })
      recordChange(tx, { actor, action: 'shift.start', entity: 'Shift', entityId: id, newValue: opening })
      enqueueShiftEvent(tx, id, 'opened')
      return keepAnswer(tx, storedShift(tx, id))
    })
  }

  end({ shiftId: id, actualCash, ...fields }: EndShiftInput, actor: AuthenticatedUser): SafeShiftSummary {
    return this.#db.transaction(tx => {
      const shift = findRow(tx, shifts, id)
      // An unknown id gives undefined here, so it gets the same refusal as a shift that has
      // already ended.
      if (shift?.status !== 'open') throw refusal(cashMessages.shiftNotOpen)
      if (shift.cashierUserId !== actor.id && !actor.permissions.includes('shifts.manage'))
        throw refusal(cashMessages.shiftOfAnother)

      // Summed in one go rather than in slices: a pause would let a sale slip in between the sum
      // and the close.
      const metrics = computeShiftSalesMetrics(tx, id)
      const expectedCashCents = shift.openingCashCents + metrics.cashSalesCents
      const actualCashCents = toCents(actualCash)
      // Below zero when cash is missing: 100.10 at the start and 80.00 in cash sales make 18010,
      // so a count of 17760 gives -250.
      const differenceCents = actualCashCents - expectedCashCents
      const count = { expectedCashCents, actualCashCents, differenceCents }
      const closedAt = isoNow()
      // Notes come last, so that leaving them out keeps those from the start, while an empty text
      // replaces them.
      updateRow(tx, shifts, id, {
        ...fields,
        ...metrics,
        ...count,
        status: 'closed',
        closedByUserId: actor.id,
        closedAt,
        notes: fields.notes ?? shift.notes,
      })
      // Gets the same closing time as the row, as that bounds the payments which may explain the
      // difference.
      explainCount(tx, { id, openedAt: shift.openedAt, closedAt, differenceCents })
      recordChange(tx, { actor, action: 'shift.end', entity: 'Shift', entityId: id, newValue: count })
      enqueueShiftEvent(tx, id, 'closed')
      return keepAnswer(tx, storedShift(tx, id))
    })
  }

  get(id: string): Promise<SafeShiftSummary> {
    return liveShift(this.#db, id)
  }

  list(query: ShiftListQuery): ShiftListResult {
    return listShifts(this.#db, query)
  }

  report(): ShiftReportSummary {
    return shiftReport(this.#db)
  }

  getSettings(): ShiftSettingsSummary {
    return readShiftSettings(this.#db)
  }

  updateSettings(settings: UpdateShiftSettingsInput, actor: AuthenticatedUser): ShiftSettingsSummary {
    return this.#db.transaction(tx => {
      updateRow(tx, shiftSettings, ONLY_ROW, settings)
      recordChange(tx, {
        actor,
        action: 'shift.settings.update',
        entity: 'ShiftSettings',
        entityId: ONLY_ROW,
        newValue: settings,
      })
      return readShiftSettings(tx)
    })
  }
}

function enqueueShiftEvent(tx: Tx, id: string, operation: 'opened' | 'closed'): void {
  // Read back from the table, so the caller must have written the row first; before the update, a
  // closing event would still say open.
  const payload = buildShiftPayload(mustExist(findRow(tx, shifts, id)))
  enqueueSyncEvent(tx, { entityType: 'shift', entityId: id, operation, payload })
}
