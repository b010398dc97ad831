import type { GatewayError } from '#main/einvoice/index.ts'

type Messages = readonly GatewayError[] | null

/** What is kept of an attempt. The keys are stored in this order, and the monitor searches the text. */
export interface StoredAnswer {
  /** Absent when nothing was sent. */
  readonly type?: 'clearance' | 'reporting'
  readonly accepted: boolean
  readonly httpStatus: number | null
  readonly zatcaStatus: string | null
  readonly validationStatus: string | null
  readonly error: string | null
  readonly errors: Messages
  readonly warnings: Messages
  readonly info: Messages
}

const MAX_BODY_LENGTH = 30_000

/** Compact JSON. A long answer keeps the start of its first messages, and a very long one none. */
export function submissionBody(answer: StoredAnswer): string {
  const whole = JSON.stringify(answer)
  if (whole.length <= MAX_BODY_LENGTH) return whole
  const withMessages = (shorten: (messages: Messages) => Messages) => ({
    ...answer,
    errors: shorten(answer.errors),
    warnings: shorten(answer.warnings),
    info: shorten(answer.info),
    truncated: true,
  })
  const shortened = JSON.stringify(withMessages(firstMessages))
  if (shortened.length <= MAX_BODY_LENGTH) return shortened
  return JSON.stringify({ ...withMessages(() => null), error: answer.error?.slice(0, 2000) ?? null })
}

const firstMessages = (messages: Messages): Messages =>
  messages?.slice(0, 20).map(entry => ({ ...entry, message: entry.message.slice(0, 400) })) ?? null
