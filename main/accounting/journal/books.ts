/*
 * Reads the settings of the books and finds accounts by their system keys. The settings live in a
 * single row; while it doesn't exist, the disabled defaults stand in for it, so callers never
 * handle a missing row.
 */
import { isNotNull, sql } from 'drizzle-orm'
import { refusal } from '#contract/domain-error.ts'
import { accountingMessages } from '#contract/messages/accounting-messages.ts'
import { findRow, prepared, type Reader } from '#main/runtime/index.ts'
import { ONLY_ROW } from '#main/settings/tables.ts'
import type { SystemKey } from '../chart/default-chart.ts'
import { accountingSettings, accounts } from '../tables.ts'

export type AccountingSettings = Omit<typeof accountingSettings.$inferSelect, 'seq' | 'id'>

/** Before accounting is switched on. */
const DISABLED: AccountingSettings = {
  enabled: false,
  cutoverAt: null,
  lockedThrough: null,
  closedYear: null,
  defaultCostCenterId: null,
}

export const readAccountingSettings = (db: Reader): AccountingSettings =>
  findRow(db, accountingSettings, ONLY_ROW) ?? DISABLED

/**
 * Call it before writing to the books. It returns the settings it has checked, which spares the
 * caller a second read.
 */
export function requireEnabled(db: Reader): AccountingSettings {
  const settings = readAccountingSettings(db)
  if (!settings.enabled) throw refusal(accountingMessages.notEnabled)
  return settings
}

/**
 * The column can be null, but the filter leaves such accounts out, and that is what makes the
 * string type given to the key true.
 */
const selectSystemAccounts = prepared(db =>
  db
    .select({ key: sql<string>`${accounts.systemKey}`, id: accounts.id })
    .from(accounts)
    .where(isNotNull(accounts.systemKey)),
)

export type AccountIds = ReadonlyMap<string, string>

/** The accounts that automatic postings know, by their system keys. */
export const systemAccounts = (db: Reader): AccountIds =>
  new Map(selectSystemAccounts.all(db).map(({ key, id }) => [key, id]))

/**
 * A missing account becomes a refusal that names the key, so no posting goes on with an undefined
 * account id.
 */
export function accountIdOf(accounts: AccountIds, key: SystemKey): string {
  const id = accounts.get(key)
  if (id === undefined) throw refusal(accountingMessages.systemAccountMissing, { detail: key })
  return id
}
