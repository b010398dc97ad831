/*
 * Guards the wording of the message modules and the functions that fill in or recognise a message.
 * The modules are found by reading this folder, so a new one is checked as soon as its name has
 * the usual ending. The other tests use fixed sentences to pin how a detail is placed in each
 * language.
 */
import { readdirSync } from 'node:fs'
import { expect, test } from 'vitest'
import { accountingMessages } from './accounting-messages.ts'
import { authErrors } from './auth-errors.ts'
import { labelAmong } from './label-among.ts'
import { labelOf, type Message, textOf } from './message.ts'
import { saleMessages } from './sale-messages.ts'

const SUFFIX = '-messages.ts'
/**
 * "sale-messages.ts" gives "sale". The list known-messages.ts matches too, and through it the
 * entries of auth-errors.ts are checked, whose own name lacks the ending.
 */
const subjects = readdirSync(import.meta.dirname)
  .filter(name => name.endsWith(SUFFIX))
  .map(name => name.slice(0, -SUFFIX.length))

test.each(subjects)('every %s message is said in both languages', async subject => {
  for (const { en, ar } of messagesIn(await import(`./${subject}-messages.ts`))) {
    // One Arabic letter is enough here, since names such as PDF or ZATCA may stand in the Arabic;
    // the English may hold none at all.
    expect(ar).toMatch(/\p{Script=Arabic}/u)
    expect(en).not.toMatch(/\p{Script=Arabic}/u)
    // the compiler asks for a detail only where the English has a place for it
    if (ar.includes('{detail}')) expect(en).toContain('{detail}')
  }
})

/**
 * Walks down through exports, groups and arrays until an object has "en". Strings and functions
 * give nothing, so a message built by a function, such as profileTextTooLong, isn't checked.
 */
function messagesIn(group: unknown): Message[] {
  if (typeof group !== 'object' || group === null) return []
  return 'en' in group ? [group as Message] : Object.values(group).flatMap(messagesIn)
}

test('a detail is isolated in the Arabic, and taken as it is', () => {
  const { returnAboveSold } = saleMessages
  expect(labelOf(returnAboveSold, 'Tea $& Co.')).toEqual({
    en: 'Return quantity exceeds remaining quantity for Tea $& Co..',
    ar: 'الكمية المرتجعة أكبر من الكمية المتبقية من \u2068Tea $& Co.\u2069.',
  })
})

// A detail in both languages follows the wording of the message, and textOf adds no isolating
// marks, unlike labelOf.
test('the text of a message is that of its wording', () => {
  const message = { en: 'Choose {detail}.', ar: 'اختر {detail}.' }
  const detail = { en: 'a unit', ar: 'وحدة' }
  expect(textOf(message, detail)).toBe('Choose a unit.')
  expect(textOf({ ...message, wording: 'ar' }, detail)).toBe('اختر وحدة.')
})

test.each([
  ['Accounting is not enabled.', 'المحاسبة غير مفعّلة.'],
  ['Account 1100 cannot be posted to.', 'الحساب \u20681100\u2069'],
  ['accounting is not enabled.', 'accounting is not enabled.'],
  ['constructor', 'constructor'],
])('a sentence is recognised among messages: "%s"', (en, ar) => {
  const label = labelAmong([...Object.values(accountingMessages), ...Object.values(authErrors)], en)
  expect(label.en).toBe(en)
  expect(label.ar).toContain(ar)
})
