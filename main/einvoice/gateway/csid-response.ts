import { APIError } from '../errors.ts'
import { fail, type Result, succeed } from '../result.ts'
import { fieldOf } from './records.ts'

/** A certificate (CSID) as the gateway issues it. */
export interface CSID {
  readonly requestId: number
  readonly binarySecurityToken: string
  readonly secret: string
  readonly tokenType?: string
}

export type CSIDSource = 'compliance' | 'production' | 'renewal'

export function parseCsidResponse(body: unknown, source: CSIDSource): Result<CSID, APIError> {
  const received = fieldOf(body, 'requestID')
  const requestId =
    typeof received === 'number' || typeof received === 'string' ? Number(received) : Number.NaN
  // beyond the safe integers, the id that we send back would differ from the one received
  if (!Number.isSafeInteger(requestId) || requestId <= 0)
    return fail(new APIError(`Invalid requestID in ${source} response: ${shown(received)}`, 200, body))
  const binarySecurityToken = textIn(body, 'binarySecurityToken')
  const secret = textIn(body, 'secret')
  if (!binarySecurityToken || !secret)
    return fail(new APIError(`${source} response missing binarySecurityToken or secret`, 200, body))
  return succeed({ requestId, binarySecurityToken, secret, tokenType: textIn(body, 'tokenType') })
}

function textIn(body: unknown, name: string): string | undefined {
  const value = fieldOf(body, name)
  return typeof value === 'string' ? value : undefined
}

/** String() of a foreign object can throw. */
const shown = (value: unknown): string =>
  value instanceof Object ? Object.prototype.toString.call(value) : String(value)
