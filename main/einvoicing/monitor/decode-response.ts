/*
 * Turns the stored text of an attempt into an answer with every field present, whatever the text
 * holds. Values of the wrong type become null or an empty list, so callers can count messages
 * without checks of their own.
 */
import { isJsonObject } from '#common/json-object.ts'
import type { ZatcaAnswer, ZatcaAnswerMessage } from '#contract/zatca-monitor.ts'

const MAX_PLAIN_ERROR_LENGTH = 500

const NO_ANSWER: ZatcaAnswer = {
  httpStatus: null,
  zatcaStatus: null,
  validationStatus: null,
  error: null,
  errors: [],
  warnings: [],
}

/** Reads what an attempt has stored: the gateway's answer as JSON, or the plain reason why signing failed. */
export function decodeResponse(body: string | undefined): ZatcaAnswer {
  if (!body) return NO_ANSWER
  const answer = parsedOrNull(body)
  // The text null also parses to null, so it comes back as an error that reads "null".
  if (answer === null) return { ...NO_ANSWER, error: body.slice(0, MAX_PLAIN_ERROR_LENGTH) }
  if (!isJsonObject(answer)) return NO_ANSWER
  return {
    httpStatus: typeof answer.httpStatus === 'number' ? answer.httpStatus : null,
    zatcaStatus: textOrNull(answer.zatcaStatus),
    validationStatus: textOrNull(answer.validationStatus),
    error: textOrNull(answer.error),
    errors: messages(answer.errors),
    warnings: messages(answer.warnings),
  }
}

/** The entries are the gateway's own, so they can have any shape. */
const messages = (list: unknown): ZatcaAnswerMessage[] =>
  Array.isArray(list) ? list.map(messageOf).filter(({ message }) => message !== '') : []

function messageOf(entry: unknown): ZatcaAnswerMessage {
  if (!isJsonObject(entry)) return { code: null, message: asText(entry) ?? '' }
  // An entry without a message is shown whole as JSON. An empty message stays empty, because ??
  // passes over null and undefined only, and is then filtered out by messages.
  return { code: asText(entry.code), message: asText(entry.message ?? entry.Message ?? entry) ?? '' }
}

function parsedOrNull(body: string): unknown {
  try {
    return JSON.parse(body)
  } catch {
    return null
  }
}

const textOrNull = (value: unknown): string | null => (typeof value === 'string' ? value : null)

const asText = (value: unknown): string | null =>
  value === undefined || value === null ? null : (textOrNull(value) ?? JSON.stringify(value))
