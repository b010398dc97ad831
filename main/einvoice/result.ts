import type { ZATCAError } from './errors.ts'

export interface Success<Data> {
  readonly success: true
  readonly data: Data
}

export interface Failure<Kind extends ZATCAError = ZATCAError> {
  readonly success: false
  readonly error: Kind
}

/** What an operation returns instead of throwing. */
export type Result<Data, Kind extends ZATCAError = ZATCAError> = Success<Data> | Failure<Kind>

export const succeed = <Data>(data: Data): Success<Data> => ({ success: true, data })
export const fail = <Kind extends ZATCAError>(error: Kind): Failure<Kind> => ({ success: false, error })

export const reasonOf = (thrown: unknown, unknown = 'Unknown error'): string =>
  (thrown instanceof Error && thrown.message) || unknown

/** The result of work that may throw, with the library's own error made from the reason. */
export function resultOf<Data, Kind extends ZATCAError>(
  work: () => Data,
  errorFor: (reason: string) => Kind,
  unknownReason?: string,
): Result<Data, Kind> {
  try {
    return succeed(work())
  } catch (thrown) {
    return fail(errorFor(reasonOf(thrown, unknownReason)))
  }
}

/** Returns the data or throws the error: for several steps under one `catch`. */
export function unwrap<Data>(result: Result<Data>): Data {
  if (!result.success) throw result.error
  return result.data
}
