import { randomUUID } from 'node:crypto'
import type { DiagnosticEntry, DiagnosticLevel } from '#contract/runtime.ts'
import { isoNow } from '../time/clock.ts'
import { currentDiagnosticContext } from './diagnostic-context.ts'
import { redactedStart } from './redact-secrets.ts'

/** Extra fields of an entry. Only `stack` is redacted, so put no secret into the others. */
export interface DiagnosticDetail
  extends Pick<DiagnosticEntry, 'durationMs' | 'outcome' | 'errorCode' | 'source' | 'stack'> {
  [field: string]: unknown
}

/** Receives every log entry with its JSON text. Must not throw. */
interface DiagnosticSink {
  append(entry: DiagnosticEntry, text: string): void
}

const DIAGNOSTIC_LIMIT = 100
const MESSAGE_LIMIT = 1600
const STACK_LIMIT = 2400
const SCOPE_LIMIT = 96

// module state on purpose: all code logs without being handed a logger
const ring: DiagnosticEntry[] = []
const sessionId = randomUUID()
const source = process.env.KOLVEN_CLOUD === '1' ? 'cloud' : 'desktop'
let appVersion = 'unknown'
let logFile: DiagnosticSink | undefined
let store: DiagnosticSink | undefined

export function writeDiagnosticsTo(file: DiagnosticSink): void {
  logFile = file
}

export function configureDiagnosticStore(journal: DiagnosticSink, version: string): void {
  store = journal
  appVersion = version
}

export function recordDiagnostic(
  level: DiagnosticLevel,
  scope: string,
  message: string,
  detail: DiagnosticDetail = {},
): DiagnosticEntry {
  const entry: DiagnosticEntry = {
    timestamp: isoNow(),
    level,
    scope: scope.replace(/[^\w.:-]/g, '_').slice(0, SCOPE_LIMIT) || 'unknown',
    message: redactedStart(message, MESSAGE_LIMIT) || 'Unknown error',
    eventId: randomUUID(),
    sessionId,
    version: appVersion,
    platform: process.platform,
    source,
    ...currentDiagnosticContext(),
    ...detail,
  }
  if (detail.stack) entry.stack = redactedStart(detail.stack, STACK_LIMIT)
  ring.push(entry)
  if (ring.length > DIAGNOSTIC_LIMIT) ring.shift()
  if (store || logFile) {
    const text = textOf(entry)
    store?.append(entry, text)
    logFile?.append(entry, text)
  }
  return entry
}

/** The newest entries, newest first. */
export const getDiagnostics = (): DiagnosticEntry[] => ring.toReversed()

function textOf(entry: DiagnosticEntry): string {
  try {
    return JSON.stringify(entry)
  } catch {
    // drop the fields that JSON can't hold, not the whole entry
    const plain = Object.entries(entry).filter(
      ([, value]) => typeof value !== 'object' && typeof value !== 'bigint',
    )
    return JSON.stringify(Object.fromEntries(plain))
  }
}
