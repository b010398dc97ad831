/*
 * Creates, updates and lists cost centres, and sets the one that is the default. Each change runs
 * in a transaction together with its audit record, so neither is kept without the other. The
 * default is an id in the accounting settings, not a mark on the centre, so closing a centre does
 * not clear it.
 */
import { asc, eq } from 'drizzle-orm'
import type { AuthenticatedUser } from '#contract/access.ts'
import type {
  CreateCostCenterInput,
  SetDefaultCostCenterInput,
  UpdateCostCenterInput,
} from '#contract/accounting-budgets.ts'
import type { AccountingStatus, CostCenterSummary } from '#contract/accounting-results.ts'
import { notFound, refusal } from '#contract/domain-error.ts'
import { accountingMessages } from '#contract/messages/accounting-messages.ts'
import { recordChange } from '#main/access/index.ts'
import { type Db, findRow, insertRow, newId, type Reader, updateRow } from '#main/runtime/index.ts'
import { ONLY_ROW } from '#main/settings/tables.ts'
import { readStatus } from '../status.ts'
import { accountingSettings, costCenters } from '../tables.ts'

const { id, code, name, isActive } = costCenters

export const listCostCenters = (db: Reader): CostCenterSummary[] =>
  db.select({ id, code, name, isActive }).from(costCenters).orderBy(asc(code)).all()

export function createCostCenter(
  db: Db,
  input: CreateCostCenterInput,
  actor: AuthenticatedUser,
): CostCenterSummary {
  // The spread comes first, so that the new id, the upper-case code and the active state win over
  // the input.
  const center = { ...input, id: newId(), code: input.code.toUpperCase(), isActive: true }
  // Tested after upper-casing: 'north-1' passes as NORTH-1, 'north_2' fails on its underscore.
  if (!/^[A-Z0-9-]{1,20}$/.test(center.code)) throw refusal(accountingMessages.costCenterCodeInvalid)
  return db.transaction(tx => {
    // Stored codes are upper case, so this plain comparison also finds a code that was typed in
    // another case.
    if (tx.select({ id }).from(costCenters).where(eq(code, center.code)).get())
      throw refusal(accountingMessages.costCenterCodeTaken)
    insertRow(tx, costCenters, center)
    recordChange(tx, {
      actor,
      action: 'accounting.costcenter.create',
      entity: 'CostCenter',
      entityId: center.id,
      newValue: { code: center.code },
    })
    return center
  })
}

export function updateCostCenter(
  db: Db,
  { id, ...fields }: UpdateCostCenterInput,
  actor: AuthenticatedUser,
): CostCenterSummary {
  return db.transaction(tx => {
    const before = findRow(tx, costCenters, id)
    if (!before) throw notFound(accountingMessages.costCenterUnknown)
    const { code, name, isActive } = before
    // A field that is left out keeps its stored value. The operator is ??, so isActive: false is
    // taken as a change and not as missing.
    const changes = { ...fields, name: fields.name ?? name, isActive: fields.isActive ?? isActive }
    updateRow(tx, costCenters, id, changes)
    recordChange(tx, {
      actor,
      action: 'accounting.costcenter.update',
      entity: 'CostCenter',
      entityId: id,
      newValue: { isActive: changes.isActive },
    })
    return { id, code, ...changes }
  })
}

/** Automatic postings carry it from now on. */
export function setDefaultCostCenter(
  db: Db,
  { id }: SetDefaultCostCenterInput,
  actor: AuthenticatedUser,
): AccountingStatus {
  return db.transaction(tx => {
    // null clears the default and needs no centre. For an unknown id the lookup gives undefined,
    // which is refused just like a closed centre.
    if (id !== null && !findRow(tx, costCenters, id)?.isActive)
      throw refusal(accountingMessages.costCenterUnusable)
    const chosen = { defaultCostCenterId: id }
    // The settings may have no row yet, as a default can be chosen before accounting is enabled.
    // If there is one, its other columns stay as they are.
    tx.insert(accountingSettings)
      .values({ id: ONLY_ROW, ...chosen })
      .onConflictDoUpdate({ target: accountingSettings.id, set: chosen })
      .run()
    recordChange(tx, {
      actor,
      action: 'accounting.costcenter.default',
      entity: 'Accounting',
      entityId: ONLY_ROW,
      newValue: { id },
    })
    return readStatus(tx)
  })
}
