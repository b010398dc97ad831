/*
 * Pins the limits of `certificateLife` to a fixed clock: 30 days left is due, 31 isn't.
 */
import { expect, test } from 'vitest'
import { certificateLife } from './renewal-texts.ts'

const now = Date.parse('2027-03-01T09:00:00.000Z')
const inHours = (hours: number) => new Date(now + hours * 3_600_000).toISOString()

// The 5 spare hours show that a started day isn't counted; one hour past must already read as
// expired.
test.each([
  [inHours(31 * 24 + 5), 'صالحة 31 يوم', false],
  [inHours(30 * 24 + 5), 'صالحة 30 يوم', true],
  [inHours(1), 'صالحة 0 يوم', true],
  [inHours(-1), 'الشهادة منتهية', true],
  [null, 'غير معروف', false],
])('a certificate that expires at %s', (expiresAt, text, isDue) =>
  expect(certificateLife(expiresAt, now)).toEqual({ text: expect.stringContaining(text), isDue }),
)
