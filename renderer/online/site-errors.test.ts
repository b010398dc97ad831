/*
 * Checks which English text a failed site request ends in: a known code, an unknown one, a plain
 * refusal, or a failure whose own wording must be kept.
 */
import { expect, test } from 'vitest'
import { type AuthErrorCode, wireFormOf } from '#contract/error-payload.ts'
import { webFailures } from '#contract/messages/web-failures.ts'
import { errorText } from './site-errors.ts'

/**
 * Packs the code and the message into the text of an Error, the form in which errorText has to
 * unpack them.
 */
const refusedWith = (code: AuthErrorCode, message: string) => new Error(wireFormOf({ code, message }))

// HTTP_502 has the site prefix but no entry in the table, so it must end in the general text and
// not show the bare code. The last row goes in with the Arabic text and must come out in English.
test.each([
  [refusedWith('VALIDATION_FAILED', 'ONLINE_SITE:SLUG_TAKEN'), 'This name is taken, pick another one.'],
  [refusedWith('VALIDATION_FAILED', 'ONLINE_SITE:HTTP_502'), 'Unexpected error, please retry.'],
  [refusedWith('VALIDATION_FAILED', 'Too small'), 'Unexpected error, please retry.'],
  [
    refusedWith('DATABASE_UNAVAILABLE', 'The local database is unavailable.'),
    'Unexpected error, please retry.',
  ],
  // these say what is really wrong
  [refusedWith('AUTH_FORBIDDEN', 'Not you.'), 'Not you.'],
  [new Error(webFailures.closedToBrowsers.ar), webFailures.closedToBrowsers.en],
])('%s reads "%s"', (failure, text) => expect(errorText(failure).en).toBe(text))
