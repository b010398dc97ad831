/*
 * Pins down how `toAuthError` finds a payload in the many shapes a failure can take, and in which
 * language it then words it. The table runs without a direction and so expects English; the tests
 * after it compare 'ltr' with 'rtl' for transport failures, form rules and service refusals.
 */
import { expect, test } from 'vitest'
import { z } from 'zod'
import { loginInputSchema } from '#contract/access.ts'
import { AuthDomainError, refusal } from '#contract/domain-error.ts'
import { wireFormOf } from '#contract/error-payload.ts'
import { accessMessages } from '#contract/messages/access-messages.ts'
import { procurementMessages } from '#contract/messages/procurement-messages.ts'
import { toAuthError } from './boundary-errors.ts'

const notFound = { code: 'AUTH_NOT_FOUND', message: 'The requested role was not found.' } as const
/**
 * The rows below wrap this one JSON text in different ways, and each must lead back to `notFound`.
 */
const text = JSON.stringify(notFound)
const unavailable = { code: 'DATABASE_UNAVAILABLE', message: 'The local database is unavailable.' }
/**
 * `safeParse` hands the refusal back instead of throwing it; 'x' has one character where the
 * schema wants two.
 */
const broken = (value: unknown) => z.object({ name: z.string().min(2, 'Too short') }).safeParse(value).error
const tooShort = { code: 'VALIDATION_FAILED', message: 'Too short' }

// `toEqual` skips undefined properties, so `notFound` also proves that the extra `more` and the
// field 'sku' are gone, while 'username' is kept. A payload's text counts only inside an object
// with a message: the same text thrown as a bare string ends as unavailable.
test.each<[string, unknown, object]>([
  ['a payload', { ...notFound, more: 1 }, notFound],
  [
    'a domain error',
    new AuthDomainError('AUTH_NOT_FOUND', accessMessages.roleNotFound, { field: 'sku' }),
    notFound,
  ],
  ['its text', new Error(text), notFound],
  [
    "its text behind the host's prefix",
    new Error(`Error invoking remote method 'roles:update': Error: ${text}`),
    notFound,
  ],
  ['its text behind the name of an error', new Error(`Error: ${text}\n`), notFound],
  ['a form field', { ...notFound, field: 'username' }, { ...notFound, field: 'username' }],
  ["a schema's refusal", broken({ name: 'x' }), tooShort],
  ['the text of such a refusal', new Error(broken({ name: 'x' })?.message), tooShort],
  ['a refusal with a blank message', { issues: [{ code: 'custom', path: [], message: ' ' }] }, unavailable],
  ['an unknown code', new Error('{"code":"OTHER","message":"x"}'), unavailable],
  ['an unknown field', new Error('{"code":"AUTH_LOCKED","message":"x","field":"pin"}'), unavailable],
  ['a bare word', new Error('FORBIDDEN'), unavailable],
  ['a thrown text', text, unavailable],
  ['nothing', undefined, unavailable],
])('reads %s', (_, failure, shown) => expect(toAuthError(failure)).toEqual(shown))

test('shows what a browser meets without a payload in the language of the screens', () => {
  const lost = new Error('تعذر الاتصال بالخادم. تحقق من الاتصال والفواتير قبل إعادة تنفيذ العملية.')
  expect(toAuthError(lost, 'rtl').message).toBe(lost.message)
  expect(toAuthError(lost).message).toMatch(/^The server could not be reached\..* invoices/)
  // A known text brings its own code along, here in place of the usual DATABASE_UNAVAILABLE.
  expect(toAuthError(new Error('محاولات دخول كثيرة. حاول بعد 15 دقيقة.'))).toEqual({
    code: 'AUTH_LOCKED',
    message: 'Too many sign-in attempts. Try again in 15 minutes.',
  })
  // This text is neither a payload nor a known web failure, so the fallback's label is shown and
  // the status is lost to the user.
  expect(toAuthError(new Error('HTTP 502'), 'rtl').message).toBe('قاعدة البيانات المحلية غير متاحة.')
})

test('a broken rule of a form is told in the language of the screens', () => {
  // Seven characters, one short of the minimum. The issue carries only a message, so the label in
  // both languages has to be found from that.
  const { error } = loginInputSchema.safeParse({ username: 'sara', password: '1234567' })
  expect(toAuthError(error, 'ltr').message).toBe('A password has 8 to 128 characters.')
  expect(toAuthError(error, 'rtl').message).toBe('تتكون كلمة المرور من 8 إلى 128 حرفاً.')
})

test('a refusal is told in the language of the screens, whichever its service used', () => {
  const { en, ar } = procurementMessages.creditLimitExceeded
  const failure = new Error(wireFormOf(refusal(procurementMessages.creditLimitExceeded)))
  // The text on the wire is Arabic, so the English below can't be that message passed through
  // unchanged.
  expect(JSON.parse(failure.message)).toMatchObject({ message: ar })
  expect([toAuthError(failure, 'ltr').message, toAuthError(failure, 'rtl').message]).toEqual([en, ar])
})
