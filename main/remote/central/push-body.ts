import { setImmediate } from 'node:timers/promises'
import { isoNow, jsonInPieces } from '#main/runtime/index.ts'
import type { WaitingEvent } from './waiting-events.ts'

/** The body of a push. A sale of 500 lines makes a long event, so each is read and written in a turn of its own. */
export async function pushBody(waiting: readonly WaitingEvent[]): Promise<Uint8Array[]> {
  const events: object[] = []
  for (const event of waiting) {
    await setImmediate()
    events.push({
      event_id: event.eventId,
      entity_type: event.entityType,
      entity_id: event.entityId,
      operation: event.operation,
      occurred_at: databaseTime(event.occurredAt),
      payload: objectIn(event.payloadJson),
    })
  }
  const pieces: Uint8Array[] = []
  for (const text of jsonInPieces({ events })) {
    await setImmediate()
    pieces.push(Buffer.from(text))
  }
  return pieces
}

/** UTC, as the server stores it: "2027-03-01 09:00:00". An unreadable time becomes the current one. */
function databaseTime(time: string): string {
  const readable = Number.isNaN(Date.parse(time)) ? isoNow() : new Date(time).toISOString()
  return readable.slice(0, 19).replace('T', ' ')
}

function objectIn(json: string): object {
  try {
    const value: unknown = JSON.parse(json)
    return typeof value === 'object' && value !== null ? value : {}
  } catch {
    return {} // the server still learns which record has changed
  }
}
