/*
 * Builds the queries behind the audit list: one reads a page of records with the names of their
 * actors, the other counts the matches on all pages. Both take their conditions from
 * `buildAuditWhere`, so page and total follow the same filters.
 */
import { eq, gte, lte, or, type SQL, sql } from 'drizzle-orm'
import type { AuditCategory, AuditListQuery } from '#contract/audit.ts'
import { contains, nameContains, type Reader, rowsOfPage, startsWith, where } from '#main/runtime/index.ts'
import { auditLogs, users } from './tables.ts'

/** The action prefixes of each audit category; some actions belong to none. */
const ACTION_PREFIX_BY_CATEGORY: Readonly<Record<Exclude<AuditCategory, 'all'>, readonly string[]>> = {
  auth: ['auth.'],
  product: ['product.'],
  sale: ['sale.', 'purchase.', 'returns.', 'supplier.payment', 'customer.payment'],
  inventory: ['inventory.', 'stock.'],
  cash: ['cash.', 'shift.'],
  user: ['user.', 'role.'],
  settings: ['settings.', 'printing.', 'backup.settings'],
  backup: ['backup.'],
}

type AuditLog = typeof auditLogs.$inferSelect
export interface AuditLogWithActor extends AuditLog {
  readonly actorDisplayName: string | null
}

/** Reads audit records; `recordChange` writes them. */
export class AuditRepository {
  readonly #db: Reader

  constructor(db: Reader) {
    this.#db = db
  }

  listFiltered(query: AuditListQuery): AuditLogWithActor[] {
    // The left join keeps records without an actor, or whose actor has no row in "User"; their
    // name is null. `seq` orders records of the same millisecond, so that pages don't overlap.
    const { limit, offset } = rowsOfPage(query)
    // plain SQL: the filters vary, and building this query takes longer than running it
    return this.#db.all<AuditLogWithActor>(sql`
      SELECT ${auditLogs}.*, "User"."displayName" AS "actorDisplayName" FROM ${auditLogs}
      LEFT JOIN "User" ON "User"."id" = "actorUserId" ${buildAuditWhere(query)}
      ORDER BY ${auditLogs.createdAt} DESC, ${auditLogs.seq} DESC LIMIT ${limit} OFFSET ${offset}`)
  }

  countFiltered(query: AuditListQuery): number {
    // A count without grouping gives one row even when nothing matches, so `total` can be read
    // directly.
    return this.#db.get<{ total: number }>(
      sql`SELECT count(*) AS "total" FROM ${auditLogs} ${buildAuditWhere(query)}`,
    ).total
  }
}

function buildAuditWhere({ entity, dateFrom, dateTo, search, category }: AuditListQuery): SQL {
  const { action, createdAt } = auditLogs
  // Categories may overlap: "backup.settings.update" starts with a prefix of "settings" and with
  // one of "backup", and is found under both.
  const prefixes = category && category !== 'all' ? ACTION_PREFIX_BY_CATEGORY[category] : undefined
  // An absent or empty filter becomes undefined instead of a condition. A bound such as
  // "2999-01-01T00:00Z" is compared as "2999-01-01T00:00:00.000Z"; text that is no date throws a
  // RangeError.
  return where(
    entity ? eq(auditLogs.entity, entity) : undefined,
    dateFrom ? gte(createdAt, storedTime(dateFrom)) : undefined,
    dateTo ? lte(createdAt, storedTime(dateTo)) : undefined,
    search ? mentions(search) : undefined,
    prefixes && or(...prefixes.map(prefix => startsWith(action, prefix))),
  )
}

function mentions(text: string): SQL | undefined {
  const { action, entity, entityId, actorUserId } = auditLogs
  // A subquery of its own, because `countFiltered` uses these conditions without joining "User".
  const actors = sql`SELECT "id" FROM "User" WHERE ${nameContains(users.displayName, text)}`
  return or(
    contains(action, text),
    contains(entity, text),
    contains(entityId, text),
    sql`${actorUserId} IN (${actors})`,
  )
}

/** Times are compared as text, so a bound needs the stored format, with milliseconds. */
const storedTime = (time: string): string => new Date(time).toISOString()
