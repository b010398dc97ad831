/** An entry as it waits for the upload. */
export interface PendingRecord {
  readonly eventId: string
  readonly deliveryScope?: string | null
  readonly [field: string]: unknown
}

const BATCH_BYTES = 200 * 1024
const FRAME_BYTES = '{"events":[]}\n'.length

export const lineOf = (record: object): string => `${JSON.stringify(record)}\n`
const bytesOf = (record: PendingRecord): number => Buffer.byteLength(lineOf(record))

/** Skips lines that a crash left incomplete. */
export const parseRecords = (lines: string): PendingRecord[] => lines.split('\n').flatMap(parseRecord)

function parseRecord(line: string): PendingRecord[] {
  if (line === '') return []
  try {
    const record: unknown = JSON.parse(line)
    return isPendingRecord(record) ? [record] : []
  } catch {
    return []
  }
}

const isPendingRecord = (value: unknown): value is PendingRecord =>
  typeof value === 'object' && value !== null && 'eventId' in value && typeof value.eventId === 'string'

/** The oldest records of the scope that fit into one request. One too big for any goes alone. */
export function takeBatch(
  records: readonly PendingRecord[],
  limit: number,
  scope: string | undefined,
): PendingRecord[] {
  const batch: PendingRecord[] = []
  let bytes = FRAME_BYTES
  for (const record of records) {
    if (scope !== undefined && record.deliveryScope !== scope) continue
    bytes += bytesOf(record)
    if (batch.length >= limit || (batch.length > 0 && bytes > BATCH_BYTES)) break
    batch.push(record)
  }
  return batch
}

/** The newest records that together stay below `room` bytes. */
export function newestWithin(records: readonly PendingRecord[], room: number): PendingRecord[] {
  let first = records.length
  for (let bytes = 0; first > 0; first--) {
    bytes += bytesOf(records[first - 1] as PendingRecord)
    if (bytes >= room) break
  }
  return records.slice(first)
}
