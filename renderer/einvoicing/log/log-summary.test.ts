/*
 * Checks the text lines made from a journal entry's detail: first their order and wording for a
 * full detail, then that details with missing or oddly shaped fields yield fewer lines rather than
 * an error.
 */
import { expect, test } from 'vitest'
import { logContext, logSummary } from './log-summary.ts'

/**
 * Drops the right-to-left mark and the isolating characters, which are invisible and would make
 * the expected texts hard to read and compare.
 */
const withoutMarks = (line: string) => line.replace(/[\u200f\u2068\u2069]/g, '')

// The fields are given in nearly the reverse order of the lines. `errors` also shows that empty
// entries are dropped while duplicates stay, and 1234 ms is rounded to 1.2 seconds.
test('the summary has its own order, whatever the order of the fields', () =>
  expect(
    logSummary({
      ms: 1234,
      egsSerialNumber: '1-A|2-B|3-C',
      certificateProblems: ['wrong key'],
      certificateWarnings: ['other VAT number'],
      certificate: { parsed: true, subject: 'CN=Till', validTo: '2031-03-01T09:00:00.000Z' },
      dispositionMessage: 'ISSUED',
      requestId: 42,
      otpMasked: '*****7',
      warnings: ['W1: late'],
      errors: ['E1: bad', '', null, 'E1: bad'],
      document: 'simplified credit note',
      error: 'timeout',
      reasons: ['الجهاز غير موجود'],
      vatNumber: '399999999900003',
    }).map(withoutMarks),
  ).toEqual([
    'الجهاز غير موجود',
    'الخطأ: timeout',
    'المستند: إشعار دائن مبسط (B2C)',
    'خطأ من الهيئة: E1: bad',
    'خطأ من الهيئة: E1: bad',
    'تحذير من الهيئة: W1: late',
    'OTP: *****7',
    'رقم الطلب عند الهيئة: 42',
    'رد الهيئة: ISSUED',
    'الشهادة: CN=Till — صالحة حتى 2031-03-01',
    'تنبيه على الشهادة: other VAT number',
    'مشكلة في الشهادة: wrong key',
    'رقم الجهاز: 1-A|2-B|3-C',
    'المدة: 1.2 ث',
  ]))

// 'constructor' is a name that plain objects inherit, so a lookup in an object literal would find
// something. With a Map, the document falls back to its raw name and the environment gives no
// line. A duration of 0 is still shown, but the text '12' isn't.
test.each([
  [{ error: null, errors: 'no list', certificate: null, ms: '12', actor: null, environment: null }, []],
  [{ certificate: { parsed: false, subject: 'CN=Till' }, environment: 'constructor' }, []],
  [{ document: 'constructor', ms: 0 }, ['المستند: constructor', 'المدة: 0.0 ث']],
  [{ actor: { id: 'u1', name: 'هدى' }, environment: 'simulation' }, ['بواسطة: هدى', 'البيئة: المحاكاة']],
])('a stored detail of any shape can be shown: %j', (detail, lines) =>
  expect([...logContext(detail), ...logSummary(detail)].map(withoutMarks)).toEqual(lines),
)
