import { subscribe } from 'node:diagnostics_channel'
import { afterEach } from 'vitest'
import { rowOf } from '#contract/channels.ts'
import {
  currentDiagnosticContext,
  DATABASE_WRITES,
  PROGRAMMING_ERRORS,
  ProgrammingError,
} from '#main/runtime/index.ts'

// Collected where they happen, so that they count even if a test expected a failure, or a job or an import caught them.
const found: unknown[] = []
subscribe(PROGRAMMING_ERRORS, error => found.push(error))

// a browser sends a request that reads again when its answer is lost
subscribe(DATABASE_WRITES, statement => {
  const { operation } = currentDiagnosticContext()
  if (operation && rowOf(operation)?.does === 'reads')
    found.push(new ProgrammingError(`${operation} says that it reads, and writes: ${statement}`))
})

afterEach(() => {
  const [first] = takeProgrammingErrors()
  if (first) throw first
})

/** Returns and clears the programming errors that a test provoked; any that are left fail the test. */
export const takeProgrammingErrors = (): unknown[] => found.splice(0)
