/*
 * Importing this module sets a global zod hook as a side effect. zod hands an issue to messageOf,
 * which picks a message by code and origin and passes it through schemaText, so that schemaLabel
 * can later find the Arabic.
 */
import { z } from 'zod'
import { formMessages } from './form-messages.ts'
import type { Message } from './message.ts'
import { schemaText } from './schema-texts.ts'

// zod's own words name types and patterns, which tell nobody at a till what is wrong
z.config({ customError: messageOf })

type Issue = Parameters<NonNullable<ReturnType<typeof z.config>['customError']>>[0]

/** Of a rule that has no message of its own. */
function messageOf(issue: Issue): string | undefined {
  switch (issue.code) {
    case 'too_big':
      return withLimit(TOO_BIG[issue.origin], issue.maximum)
    case 'too_small':
      // An exclusive bound needs its own wording: a cost that must be above 0 rejects 0 itself,
      // which "at least 0" would seem to allow.
      if (issue.origin === 'number' && !issue.inclusive)
        return withLimit(formMessages.numberNotAbove, issue.minimum)
      return withLimit(TOO_SMALL[issue.origin], issue.minimum)
    case 'invalid_format':
      return issue.format === 'regex' ? schemaText(formMessages.textForm) : undefined
    case 'invalid_type':
      return issue.expected === 'int' ? schemaText(formMessages.wholeNumber) : undefined
    default:
      // On undefined zod uses its own wording, as for an origin that the tables lack.
      return undefined
  }
}

type Messages = Readonly<Record<string, Message | undefined>>

const TOO_BIG: Messages = {
  string: formMessages.textTooLong,
  number: formMessages.numberTooLarge,
  array: formMessages.listTooLong,
}
const TOO_SMALL: Messages = {
  string: formMessages.textTooShort,
  number: formMessages.numberTooSmall,
  array: formMessages.listTooShort,
}

const withLimit = (message: Message | undefined, limit: number | bigint): string | undefined =>
  message && schemaText(message, limit.toLocaleString('en'))
