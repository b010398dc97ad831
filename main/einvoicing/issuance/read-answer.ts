import { isJsonObject } from '#common/json-object.ts'
import { errorListOf, fieldOf } from '#main/einvoice/index.ts'
import type { Operation } from '../devices/operation.ts'
import type { GatewayAttempt, GatewayReply } from '../devices/send-invoice.ts'
import type { StoredAnswer } from './stored-answer.ts'

/** No answer at all, and those that are about the account or the gateway's load; 5xx counts too. */
const ABOUT_THE_CONNECTION = [0, 401, 403, 406, 429]
const REFUSALS: readonly unknown[] = ['NOT_REPORTED', 'NOT_CLEARED']

/** What an attempt means for its e-invoice. */
export interface Verdict {
  /** "submitted": nothing is settled, and it is sent again. */
  readonly status: 'accepted' | 'rejected' | 'submitted'
  readonly answer: StoredAnswer
  readonly clearedXmlBase64?: string
  readonly isGatewayOut: boolean
}

/** Trusts nothing about the answer's shape: a proxy or a hotel's sign-in page may have given it. */
export function readAnswer(sent: Operation<GatewayAttempt>): Verdict {
  const reply: GatewayReply = sent.success ? sent.data : { httpStatus: null, error: sent.error }
  const { httpStatus, body, error, errors } = reply
  const validation = fieldOf(body, 'validationResults')
  const zatcaStatus = statusIn(body, 'reportingStatus') ?? statusIn(body, 'clearanceStatus')
  const validationStatus = statusIn(validation, 'status')
  const isRefused = REFUSALS.includes(zatcaStatus) || validationStatus === 'ERROR'
  const status = classifyOutcome(httpStatus, { isReadable: isJsonObject(body), isRefused })
  const cleared = status === 'accepted' && !error && fieldOf(body, 'clearedInvoice')
  return {
    status,
    answer: {
      type: sent.success ? sent.data.type : undefined,
      accepted: status === 'accepted',
      httpStatus,
      zatcaStatus,
      validationStatus,
      error: error ?? (status === 'submitted' ? 'The answer is not a JSON object' : null),
      errors: errors ?? errorListOf(validation, 'errorMessages') ?? null,
      warnings: errorListOf(validation, 'warningMessages') ?? null,
      info: errorListOf(validation, 'infoMessages') ?? null,
    },
    clearedXmlBase64: cleared && typeof cleared === 'string' ? cleared : undefined,
    // without a status the library didn't even try: the gateway's address is missing
    isGatewayOut:
      httpStatus === null ? sent.success : ABOUT_THE_CONNECTION.includes(httpStatus) || httpStatus >= 500,
  }
}

function classifyOutcome(
  httpStatus: number | null,
  { isReadable, isRefused }: { isReadable: boolean; isRefused: boolean },
): Verdict['status'] {
  // the gateway has it already: the answer to an earlier attempt was lost
  if (httpStatus === 409) return 'accepted'
  if (httpStatus === 400) return 'rejected'
  if (httpStatus === null || httpStatus < 200 || httpStatus >= 300 || !isReadable) return 'submitted'
  return isRefused ? 'rejected' : 'accepted'
}

function statusIn(body: unknown, name: string): string | null {
  const status = fieldOf(body, name)
  return typeof status === 'string' ? status.slice(0, 100) : null
}
