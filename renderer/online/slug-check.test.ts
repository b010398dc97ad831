/*
 * Checks how a site's name is cleaned, asked about and matched with its answer, using small
 * stand-alone `ask` functions instead of the real request.
 */
import { expect, test } from 'vitest'
import type { SlugAnswer } from '#contract/online.ts'
import { checkSlug, slugState, typedSlug } from './slug-check.ts'

const answer = (problem?: string) => async (slug: string) => ({ slug, available: !problem, problem })
/**
 * The code sits inside JSON text within the message, so the expected sentence shows that errorText
 * finds it there.
 */
const offline = async (): Promise<SlugAnswer> => {
  throw new Error('{"code":"VALIDATION_FAILED","message":"ONLINE_SITE:PLATFORM_UNREACHABLE"}')
}

test.each([
  ['a free name', answer(), undefined],
  ['a known problem', answer('SLUG_RESERVED'), 'This name is reserved, pick another one.'],
  ['a new problem', answer('SLUG_RUDE'), 'SLUG_RUDE'],
  ['a failed check', offline, 'Ordering server unreachable. Check the internet and retry.'],
])('%s', async (_, ask, problem) => {
  const check = await checkSlug(ask, 'mycafe')
  expect([check?.isAvailable, check?.problem?.en]).toEqual([problem === undefined, problem])
})

// The offline `ask` would give a failed check if it were called, so undefined for "ca" proves that
// it wasn't.
test('an answer counts only for the name in the field, and a short name is never asked about', async () => {
  const check = await checkSlug(answer(), 'cafe')
  expect(slugState('cafe', check)).toBe(check)
  expect(slugState('cafes', check)).toBe('checking')
  expect(slugState('ca', check)).toBeUndefined()
  expect(await checkSlug(offline, 'ca')).toBeUndefined()
})

// The space, é, underscore and Arabic letter are dropped, not replaced; the dash at the end stays.
test('a typed name keeps only what an address may hold', () =>
  expect(typedSlug('My Café_1-ق')).toBe('mycaf1-'))
