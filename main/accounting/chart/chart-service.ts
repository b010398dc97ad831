/*
 * Starts the accounting and maintains its chart of accounts. Enabling seeds the chart, posts the
 * opening balances and stores the cutover time, and accounts can then be listed, added and
 * changed. Each change runs in one transaction together with its audit record, so neither is
 * stored without the other. What the methods return is read back from the database after the
 * write.
 */
import { asc } from 'drizzle-orm'
import { toCents } from '#common/decimal.ts'
import type { AuthenticatedUser } from '#contract/access.ts'
import type { CreateAccountInput, EnableAccountingInput, UpdateAccountInput } from '#contract/accounting.ts'
import type { AccountingStatus, AccountSummary } from '#contract/accounting-results.ts'
import { notFound, refusal } from '#contract/domain-error.ts'
import { accountingMessages } from '#contract/messages/accounting-messages.ts'
import { recordChange, storedUserId } from '#main/access/index.ts'
import {
  type Db,
  findRow,
  insertRow,
  isoNow,
  mustExist,
  newId,
  type Reader,
  updateRow,
} from '#main/runtime/index.ts'
import { ONLY_ROW } from '#main/settings/tables.ts'
import { accountIdOf, readAccountingSettings, systemAccounts } from '../journal/books.ts'
import { readStatus } from '../status.ts'
import { accountingSettings, accounts } from '../tables.ts'
import { SYSTEM_KEYS } from './default-chart.ts'
import { writeOpeningEntry } from './opening-entry.ts'
import { accountByCode, seedChart } from './seed-chart.ts'
import { NORMAL_SIDE } from './system-keys.ts'

/** The accounts, and the beginning of the books. */
export class ChartService {
  readonly #db: Db

  constructor(db: Db) {
    this.#db = db
  }

  status(): AccountingStatus {
    return readStatus(this.#db)
  }

  /** From this moment on, everything is posted by itself. It can't be switched off again. */
  enable({ openingCash, openingBank }: EnableAccountingInput, actor: AuthenticatedUser): AccountingStatus {
    return this.#db.transaction(tx => {
      // Checked inside the transaction, so that the opening balances can't be posted a second
      // time.
      if (readAccountingSettings(tx).enabled) throw refusal(accountingMessages.alreadyEnabled)
      seedChart(tx)
      const seeded = systemAccounts(tx)
      // The ids are not kept. A throw over a key without an account would undo the seeding too,
      // before anything is posted.
      for (const key of SYSTEM_KEYS) accountIdOf(seeded, key)

      // One moment serves both as the date of the opening entry and as the cutover, so the two
      // can't drift apart.
      const cutoverAt = isoNow()
      writeOpeningEntry(tx, {
        cashCents: toCents(openingCash),
        bankCents: toCents(openingBank),
        date: cutoverAt,
        userId: storedUserId(actor),
      })
      const begun = { enabled: true, cutoverAt }
      // The settings row may exist already. Then only these two columns are set, and its other
      // settings stay.
      tx.insert(accountingSettings)
        .values({ id: ONLY_ROW, ...begun })
        .onConflictDoUpdate({ target: accountingSettings.id, set: begun })
        .run()
      recordChange(tx, {
        actor,
        action: 'accounting.enable',
        entity: 'Accounting',
        entityId: ONLY_ROW,
        newValue: { openingCash, openingBank },
      })
      // Read through the transaction, which sees its own writes before they are committed.
      return readStatus(tx)
    })
  }

  accounts(): AccountSummary[] {
    return this.#db.select(SUMMARY).from(accounts).orderBy(asc(accounts.code)).all()
  }

  createAccount(input: CreateAccountInput, actor: AuthenticatedUser): AccountSummary {
    const { code, type } = input
    // An empty parent id becomes null, so the account has no parent and the check below is
    // skipped.
    const parentId = input.parentId || null
    return this.#db.transaction(tx => {
      if (accountByCode.get(tx, code)) throw refusal(accountingMessages.accountCodeTaken)
      // An unknown parent has no type, which differs from any given one, so it is refused here as
      // well.
      if (parentId && findRow(tx, accounts, parentId)?.type !== type)
        throw refusal(accountingMessages.parentOfOtherType)
      const id = newId()
      // The derived values come after the input and win over it. The normal side always follows
      // from the type.
      insertRow(tx, accounts, { ...input, id, parentId, normalSide: NORMAL_SIDE[type] })
      recordChange(tx, {
        actor,
        action: 'accounting.account.create',
        entity: 'Account',
        entityId: id,
        newValue: { code },
      })
      return summaryOf(tx, id)
    })
  }

  updateAccount({ id, ...changes }: UpdateAccountInput, actor: AuthenticatedUser): AccountSummary {
    return this.#db.transaction(tx => {
      const account = findRow(tx, accounts, id)
      if (!account) throw notFound(accountingMessages.accountUnknown)
      // Only switching a system account off is refused; other changes to it go through.
      if (account.isSystem && changes.isActive === false) throw refusal(accountingMessages.systemAccountStays)
      // A request that leaves out isActive keeps the stored value.
      updateRow(tx, accounts, id, { ...changes, isActive: changes.isActive ?? account.isActive })
      const summary = summaryOf(tx, id)
      recordChange(tx, {
        actor,
        action: 'accounting.account.update',
        entity: 'Account',
        entityId: id,
        newValue: { isActive: summary.isActive },
      })
      return summary
    })
  }
}

const { id, code, nameAr, nameEn, type, normalSide, parentId, systemKey, isPostable, isActive, isSystem } =
  accounts
/**
 * The same columns that summaryOf returns, for the listing. The methods above can use it because
 * they run only after the module has loaded.
 */
const SUMMARY = {
  id,
  code,
  nameAr,
  nameEn,
  type,
  normalSide,
  parentId,
  systemKey,
  isPostable,
  isActive,
  isSystem,
}

/**
 * Drops seq and passes on the rest of the row, so a column added to the table would show up here,
 * but not in SUMMARY.
 */
function summaryOf(db: Reader, id: string): AccountSummary {
  const { seq: _, ...summary } = mustExist(findRow(db, accounts, id))
  return summary
}
