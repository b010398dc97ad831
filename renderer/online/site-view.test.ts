/*
 * Pins down which panel the page shows for a given state and permission, how the base domain is
 * taken from the platform's address, and the wording of the menu notices. The functions are called
 * directly with plain values, so nothing is rendered.
 */
import { expect, test } from 'vitest'
import type { OnlineSite } from '#contract/online.ts'
import { createdNotice, publishedNotice } from './site-notices.ts'
import { baseDomainOf, viewOf } from './site-view.ts'

/**
 * The cast is enough because viewOf only checks that a site exists and passes it on.
 */
const site = { slug: 'mycafe' } as OnlineSite
const account = { code: 'K-1', customerId: null }
const platformUrl = 'https://orders.platform.example'

// Each row's `known` is spread over the defaults, which are no site, an account and a platform.
// Rows that break two conditions fix the order of the checks: voice without a site gives
// 'site-needed' before anything else.
test.each([
  ['the site', { site }, 'site', true, 'site'],
  ['the way to the calls', { site }, 'voice', false, 'calls'],
  ['that calls need a site', {}, 'voice', true, 'site-needed'],
  ['the form for a new site', {}, 'site', true, 'create'],
  ['whom to ask for a site', {}, 'site', false, 'manager-needed'],
  ['what is missing without an account', { account: null }, 'site', true, 'setup'],
  ['what is missing without a platform', { site, platformUrl: '' }, 'site', false, 'setup'],
] as const)('the page shows %s', (_, known, mode, mayManage, name) =>
  expect(viewOf({ site: null, account, platformUrl, ...known }, mode, mayManage).name).toBe(name),
)

// The port goes because the hostname is used, "reorders." stays because the pattern is anchored to
// the start, and "platform" can't be parsed as a URL.
test.each([
  ['https://orders.platform.example:8443', 'platform.example'],
  ['https://reorders.example', 'reorders.example'],
  ['platform', ''],
])('a site of %s ends in "%s"', (url, domain) => expect(baseDomainOf(url)).toBe(domain))

test('what is said about a published menu', () => {
  const menu = { products: 12, categories: 3, warnings: 2 }
  expect(publishedNotice(menu).en).toBe('Menu published: 12 items in 3 sections (2 photos rejected).')
  expect(publishedNotice({ ...menu, warnings: 0 }).ar).toBe('تم نشر المنيو: 12 صنف في 3 قسم.')
  expect(createdNotice(null).en).toContain('not published yet')
})
