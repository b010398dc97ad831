import { channel } from 'node:diagnostics_channel'
import type { DiagnosticEntry } from '#contract/runtime.ts'
import { DatabaseError } from '../database/database-error.ts'
import { PROGRAMMING_ERRORS, ProgrammingError } from '../programming-error.ts'
import { recordDiagnostic } from './diagnostic-log.ts'

const FRAME_LIMIT = 12

export function recordError(scope: string, error: unknown): DiagnosticEntry {
  if (error instanceof ProgrammingError) channel(PROGRAMMING_ERRORS).publish(error)
  const cause = error instanceof Error && error.cause instanceof Error ? error.cause : undefined
  const errorCode = codeOf(error, cause)
  return recordDiagnostic('error', scope, messageOf(error, cause, errorCode), {
    stack: error instanceof Error ? framesOf(error) : undefined,
    errorCode,
    outcome: 'failed',
  })
}

function codeOf(error: unknown, cause: Error | undefined): string | undefined {
  const holder = hasCode(error) ? error : hasCode(cause) ? cause : undefined
  const code = holder?.code
  return typeof code === 'string' && /^[A-Z0-9_]{1,64}$/.test(code) ? code : undefined
}

const hasCode = (value: unknown): value is { code: unknown } =>
  typeof value === 'object' && value !== null && 'code' in value

function messageOf(error: unknown, cause: Error | undefined, code: string | undefined): string {
  if (typeof error === 'string') return error
  if (!(error instanceof Error)) return 'Unknown error'
  // SQLite's error message may contain row data
  const databaseError = [error, cause].find(each => each instanceof DatabaseError)
  if (databaseError) return `Database operation failed (${code ?? databaseError.name})`
  return cause && code ? `${error.message} (cause ${code})` : String(error.message)
}

const framesOf = (error: Error): string | undefined =>
  error.stack
    ?.split('\n')
    .filter(line => /^\s*at /.test(line))
    .slice(0, FRAME_LIMIT)
    .join('\n')
