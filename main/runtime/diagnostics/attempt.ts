import { recordError } from './record-error.ts'

/** Runs an optional step: if it throws, logs the failure and returns undefined. */
export function attempt<Result>(scope: string, step: () => Result): Result | undefined {
  try {
    return step()
  } catch (failure) {
    recordError(scope, failure)
    return undefined
  }
}
