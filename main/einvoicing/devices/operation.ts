import type { Result } from '#main/einvoice/index.ts'

export interface Failed<Details = never> {
  readonly success: false
  readonly error: string
  readonly data?: Details
}

/** What an operation on a device answers. Only the unexpected is thrown, such as a failed write. */
export type Operation<Data, Details = never> =
  { readonly success: true; readonly data: Data } | Failed<Details>

export const failed = (error: string): Failed => ({ success: false, error })

export const DEVICE_NOT_FOUND = failed('Device not found')

/** Keeps only the error's message: the gateway's answer inside it can hold a certificate's secret. */
export const operationOf = <Data>(result: Result<Data>): Operation<Data> =>
  result.success ? { success: true, data: result.data } : failed(result.error.message)
