import { setImmediate } from 'node:timers/promises'
import { sql } from 'drizzle-orm'
import { isoNow, preparedSql, type Reader, type Slot, type WaitingSyncEvent } from '#main/runtime/index.ts'

/** An event as the server reads it, with its time in UTC: "2027-03-01 09:00:00". */
const selectJson = preparedSql(
  (seq: Slot<number>, now: Slot<string>) => sql<{ json: string }>`
    SELECT json_object(
      'event_id', "eventId",
      'entity_type', "entityType",
      'entity_id', "entityId",
      'operation', "operation",
      'occurred_at', ifnull(datetime("occurredAt"), datetime(${now})),
      'payload', json(iif(json_valid("payloadJson") AND "payloadJson" GLOB '[[{]*', "payloadJson", '{}'))
    ) AS "json"
    FROM "SyncEvent" WHERE "seq" = ${seq}`,
)

/** The body of a push. SQLite writes it, each event in a turn of its own: a sale of 500 lines makes a long one. */
export async function pushBody(db: Reader, events: readonly WaitingSyncEvent[]): Promise<Uint8Array[]> {
  const pieces: Uint8Array[] = []
  for (const { seq } of events) {
    await setImmediate()
    const opening = pieces.length === 0 ? '{"events":[' : ','
    pieces.push(Buffer.from(`${opening}${selectJson.get(db, seq, isoNow())?.json}`))
  }
  return [...pieces, Buffer.from(']}')]
}
