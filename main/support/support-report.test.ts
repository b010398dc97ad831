/*
 * Pins the exact text of the report and its choice of diagnostics. Both tests start from one
 * `input`, whose values reach the special cases: a development build, a duration of zero, a null
 * actor, and an email address, a user folder and a password to be masked.
 */
import { expect, test } from 'vitest'
import type { DiagnosticEntry } from '#contract/runtime.ts'
import { buildSupportReport, type SupportReportInput } from './support-report.ts'

const entry: DiagnosticEntry = {
  timestamp: '2025-01-31T14:20:00.000Z',
  level: 'info',
  scope: 'app',
  message: 'Started',
}
/**
 * 1,572,864 bytes are 1.5 × 1024², hence "1.5 MB" in the report. The error stands first here
 * because diagnostics come newest first, and last in the report.
 */
const input: SupportReportInput = {
  appVersion: '1.4.1',
  isPackaged: false,
  platform: 'win32',
  osRelease: '10.0.26100',
  arch: 'x64',
  locale: 'ar-SA',
  generatedAt: '2025-01-31T14:23:05.000Z',
  updateStatus: 'error 1.4.2',
  databaseSizeBytes: 1_572_864,
  backupCount: 2,
  lastBackupAt: '2025-01-30T22:00:00.000Z',
  diagnostics: [
    {
      ...entry,
      level: 'error',
      scope: 'sales:create',
      message: 'Refused for noura@shop.example',
      requestId: 'r1',
      actorId: 'u1',
      durationMs: 0,
      stack: '    at sell (C:\\Users\\Noura\\sale.ts:1:2)',
    },
    { ...entry, actorId: null },
  ],
  logTail: 'password: "open sesame"\n',
}

test('a report reads like this, without secrets', () => {
  // `toBe` compares the whole text, so spacing counts too. The final line break comes from
  // `logTail`, and each `\\` is a single backslash in the result.
  expect(buildSupportReport(input)).toBe(`KOLVENPOS support report
======================
generated : 2025-01-31T14:23:05.000Z
version   : 1.4.1 (development build)
system    : win32 10.0.26100 (x64), locale ar-SA
updates   : error 1.4.2
database  : present, 1.5 MB
backups   : 2 stored, last 2025-01-30T22:00:00.000Z

--- recent diagnostics (newest last) ---
2025-01-31T14:20:00.000Z [info] app: Started
2025-01-31T14:20:00.000Z [error] sales:create: Refused for [REDACTED EMAIL] | request=r1 | actor=u1 | 0ms
    at sell (C:\\Users\\[USER]\\sale.ts:1:2)

--- log file (tail) ---
password: [REDACTED]
`)
})

// The message number is the entry's age: 0 is the newest. Of 0 to 99, the report keeps 0 to 79 and
// lists them as 79 down to 0, so a cut at the wrong end would show 99 first.
test('of many entries the newest 80 are listed, the oldest of them first', () => {
  const diagnostics = Array.from({ length: 100 }, (_, age) => ({ ...entry, message: `entry ${age}` }))
  const listed = buildSupportReport({ ...input, diagnostics }).match(/(?<=app: entry )\d+/g)
  expect(listed).toEqual(Array.from({ length: 80 }, (_, index) => String(79 - index)))
})
