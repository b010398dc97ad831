import { existsSync, readFileSync, renameSync } from 'node:fs'
import type { z } from 'zod'
import { nowMs, recordDiagnostic } from '#main/runtime/index.ts'

/** Undefined when there is no such file. Throws when it can't be read or understood. */
export const readJsonFile = <Value>(path: string, schema: z.ZodType<Value>): Value | undefined =>
  existsSync(path) ? schema.parse(JSON.parse(readFileSync(path, 'utf8'))) : undefined

/** Keeps a file that nobody can understand under another name. */
export function setAside(path: string, failure: unknown): void {
  // the system's own failure, such as a disk that doesn't answer, says nothing about the content
  if (failure instanceof Error && 'syscall' in failure) throw failure
  const aside = `${path}.unusable-${nowMs()}`
  renameSync(path, aside)
  recordDiagnostic('warn', 'backup', `${path} could not be understood and is kept as ${aside}`)
}
