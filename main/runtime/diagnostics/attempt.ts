import { recordError } from './record-error.ts'

/** Takes a step that the rest can do without: its failure is only recorded, and gives nothing back. */
export function attempt<Result>(scope: string, step: () => Result): Result | undefined {
  try {
    return step()
  } catch (failure) {
    recordError(scope, failure)
    return undefined
  }
}
