/*
 * Turns values that were gathered beforehand into the plain text of a support report. It reads no
 * files or clock itself, so equal input gives the same lines. The header, the diagnostics and the
 * log tail are joined first and redacted together as the last step.
 */
import type { DiagnosticEntry } from '#contract/runtime.ts'
import { redactSecrets } from '#main/runtime/index.ts'

export interface SupportReportInput {
  readonly appVersion: string
  readonly isPackaged: boolean
  readonly platform: string
  readonly osRelease: string
  readonly arch: string
  readonly locale: string
  readonly generatedAt: string
  readonly updateStatus: string
  /**
   * Null leaves the size out of its line.
   */
  readonly databaseSizeBytes: number | null
  /**
   * Null prints as "-", which keeps an unknown count apart from 0.
   */
  readonly backupCount: number | null
  readonly lastBackupAt: string | null
  /** Newest first. */
  readonly diagnostics: readonly DiagnosticEntry[]
  readonly logTail: string
}

const ENTRY_LIMIT = 80

/**
 * `slice` has to come before `toReversed`: of 100 entries, newest first, it keeps indexes 0 to 79,
 * while the other order would keep the oldest 80. `toReversed` copies, so the caller's array keeps
 * its order.
 */
export function buildSupportReport(input: SupportReportInput): string {
  const { appVersion, databaseSizeBytes: size } = input
  const lines = [
    'KOLVENPOS support report',
    '======================',
    `generated : ${input.generatedAt}`,
    `version   : ${appVersion}${input.isPackaged ? '' : ' (development build)'}`,
    `system    : ${input.platform} ${input.osRelease} (${input.arch}), locale ${input.locale}`,
    `updates   : ${input.updateStatus}`,
    `database  : present${size === null ? '' : `, ${(size / 1024 ** 2).toFixed(1)} MB`}`,
    `backups   : ${input.backupCount ?? '-'} stored, last ${input.lastBackupAt ?? 'never'}`,
    '',
    '--- recent diagnostics (newest last) ---',
    ...input.diagnostics.slice(0, ENTRY_LIMIT).toReversed().map(textOf),
    '',
    '--- log file (tail) ---',
    input.logTail,
  ]
  // Redaction covers the joined text, so a line added above goes through it as well, stacks and
  // log included.
  return redactSecrets(lines.join('\n'))
}

function textOf({ timestamp, level, scope, message, ...entry }: DiagnosticEntry): string {
  const request = entry.requestId ? ` | request=${entry.requestId}` : ''
  const actor = entry.actorId ? ` | actor=${entry.actorId}` : ''
  // Compared with undefined because 0 is falsy: a duration of 0 must still print as "0ms".
  const duration = entry.durationMs === undefined ? '' : ` | ${entry.durationMs}ms`
  const stack = entry.stack ? `\n${entry.stack}` : ''
  return `${timestamp} [${level}] ${scope}: ${message}${request}${actor}${duration}${stack}`
}
