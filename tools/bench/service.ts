/*
 * Fills the audit log of a bench shop with 10,000 records, then times the request for its list
 * against the count and the page read through prepared statements. The records have to be in place
 * before `compare` starts.
 */
import { recordChange, SYSTEM_USER } from '#main/access/index.ts'
import { openBenchShop } from './bench-shop.ts'
import { compare } from './compare.ts'
import type { Figure } from './figure.ts'

const RECORDS = 10_000
const PAGE = `SELECT "AuditLog".*, "User"."displayName" FROM "AuditLog"
  LEFT JOIN "User" ON "User"."id" = "AuditLog"."actorUserId"
  ORDER BY "AuditLog"."createdAt" DESC, "AuditLog"."seq" DESC LIMIT 25 OFFSET 0`

/** Compares a full "audit:list" request with its two raw queries. */
export async function measureService(): Promise<Figure> {
  const shop = await openBenchShop()
  shop.db.transaction(tx => {
    for (let i = 0; i < RECORDS; i++)
      recordChange(tx, {
        actor: SYSTEM_USER,
        action: 'user.update',
        entity: 'User',
        newValue: { i },
      })
  })
  // Prepared once, ahead of the comparison, so that the bare side pays only for running the
  // queries.
  const count = shop.bare.prepare('SELECT count(*) FROM "AuditLog"')
  const page = shop.bare.prepare(PAGE)
  const figure = await compare('a request in the service process', {
    aim: 5,
    request: () => shop.request('audit:list', {}),
    bare: () => [count.get(), page.all()],
  })
  await shop.close()
  return figure
}
