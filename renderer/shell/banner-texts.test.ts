/*
 * Checks which banners statusBanners returns for given facts, and in what tone and words. The
 * banners helper fills in the facts a test leaves out and fixes the clock and direction; shown
 * reduces the result to lines of tone and text, so that one pattern can check both. The tables
 * concentrate on the limits at which a banner appears or changes tone.
 */
import { expect, test } from 'vitest'
import type { ZatcaAlerts } from '#contract/zatca.ts'
import { formatDateTime } from '#renderer/ui/format-date.ts'
import { statusBanners } from './banner-texts.ts'

const now = Date.parse('2026-03-07T12:00:00.000Z')
/**
 * Counts from the fixed now, negative for the past: hours(-59 / 60) is 59 minutes earlier, 11:01
 * UTC.
 */
const hours = (count: number) => new Date(now + count * 3_600_000).toISOString()
/**
 * Alerts that produce no banner by themselves. A case overrides just the fields it is about, so
 * whatever appears comes from those.
 */
const quiet: ZatcaAlerts = {
  pending: 0,
  oldestPendingAt: null,
  rejected: 0,
  failed: 0,
  certExpiresAt: null,
  keyProblem: null,
  deviceForgotten: false,
}
const GIB = 1024 ** 3

type Known = Partial<
  Pick<Parameters<typeof statusBanners>[0], 'missingSales' | 'storage' | 'update' | 'vatNumber' | 'zatca'>
>
/**
 * The known facts are spread after the defaults, or the undefined values would overwrite them. The
 * clock and direction come last and can't be replaced by a case.
 */
const banners = (known: Known, direction: 'ltr' | 'rtl' = 'ltr') =>
  statusBanners({
    damage: undefined,
    storage: undefined,
    update: undefined,
    zatca: undefined,
    ...known,
    now,
    direction,
  })
const shown = (known: Known) => banners(known).map(({ tone, text }) => `${tone}: ${text}`)

// The cases sit on both sides of each limit. A certificate with 30 days and 23 hours left counts
// as 30 days and warns, while 31 full days give nothing. Invoices waiting 19.9 hours read as 19
// and warn; at 20 the tone turns to danger. The lost key comes with a certificate about to expire,
// to show that the key problem hides the certificate banner.
test.each<[Partial<ZatcaAlerts>, RegExp | string | undefined]>([
  [{ rejected: 2 }, 'danger: 2 invoice(s) rejected by ZATCA — review them in the ZATCA portal'],
  [
    { rejected: 2, failed: 1 },
    'danger: 2 invoice(s) rejected by ZATCA · 1 invoice(s) could not be signed — review them in the ZATCA portal',
  ],
  [
    { keyProblem: 'lost', certExpiresAt: hours(1) },
    /^danger: .* missing or damaged .* linked to ZATCA again/,
  ],
  [{ keyProblem: 'unreadable' }, /^danger: .* disk.* Restart .* link it to ZATCA again/],
  [{ keyProblem: 'locked' }, /^danger: .* cannot read .* Restart .* under Settings/],
  [{ deviceForgotten: true }, /^danger: .* backup doesn't know it/],
  [{ certExpiresAt: hours(31 * 24) }, undefined],
  [{ certExpiresAt: hours(30 * 24 + 23) }, /^warning: .* expires in 30 day/],
  [{ certExpiresAt: hours(7 * 24 + 23) }, /^danger: .* expires in 7 day/],
  [{ certExpiresAt: hours(1) }, /^danger: .* expires in 0 day/],
  [{ certExpiresAt: hours(-1) }, /^danger: .* has expired/],
  [{ pending: 3, oldestPendingAt: hours(-59 / 60) }, undefined],
  [{ pending: 3, oldestPendingAt: hours(-1) }, /^warning: 3 .* 1 h\) — the app resends/],
  [{ pending: 3, oldestPendingAt: hours(-19.9) }, /^warning: 3 .* 19 h\) — the app resends/],
  [{ pending: 3, oldestPendingAt: hours(-20) }, /^danger: 3 .* 20 h\) — the 24-hour limit/],
])('e-invoices: %j', (alerts, text) => {
  // A case expects one banner at most. Where the expected text is undefined, the list must be
  // empty, since only is then undefined as well.
  const [only, ...others] = shown({ zatca: { ...quiet, ...alerts } })
  expect(others).toEqual([])
  if (text instanceof RegExp) expect(only).toMatch(text)
  else expect(only).toBe(text)
})

// An update without a version is mentioned only when it is ready. A progress of 0 is left out of
// the text, while 40 is printed.
test.each([
  ['downloading', null, 5, []],
  ['downloading', '2.1.0', 0, ['A new version (2.1.0) is available — downloading, keep working']],
  ['downloading', '2.1.0', 40, ['A new version (2.1.0) is available — downloading 40%, keep working']],
  ['ready', null, 100, ['A new version is ready — it installs automatically when you close the app']],
  ['checking', '2.1.0', null, []],
  ['error', null, null, []],
  [
    'error',
    '2.1.0',
    null,
    [
      'A new version (2.1.0) is available — the automatic update failed; download it and install over this one (your data is kept)',
    ],
  ],
] as const)('an update that is %s as %s, %s percent', (status, version, percent, texts) =>
  expect(banners({ update: { status, version, percent } }).map(({ text }) => text)).toEqual(texts),
)

test('missing sales are told with their time and the number above which invoices go on', () => {
  const missingSales = { since: hours(0), lastInvoice: 'INV-000003', isCertain: true }
  const [text] = shown({ missingSales })
  // The expected time goes through the same formatter as the banner, so the test doesn't depend on
  // the time zone it runs in.
  expect(text).toContain(formatDateTime(missingSales.since))
  expect(text).toContain('INV-000003')
  expect(shown({ missingSales: { ...missingSales, isCertain: false } })[0]).toContain('may be missing')
  expect(shown({ missingSales: null })).toEqual([])
})

test('a shop without a valid VAT number is told once, and who can enter it where the user may not', () => {
  // toMatchObject also compares the length of an array, so a second banner would fail here.
  expect(banners({ vatNumber: 'enter' })).toMatchObject([{ action: 'enter-vat-number' }])
  const [ask] = banners({ vatNumber: 'ask' })
  expect(ask?.action).toBeUndefined()
  expect(ask?.text).toContain('administrator')
})

test('the low-disk banner shows only when its free space is known', () => {
  // The sizes are exact multiples of GIB, which gives 1.5 and 1.0 in the text. With freeBytes
  // null, even the critical level shows nothing.
  const storage = { level: 'critical', freeBytes: 1.5 * GIB, dataBytes: GIB } as const
  expect(banners({ storage }, 'rtl')).toEqual([
    {
      id: 'storage',
      tone: 'danger',
      role: 'alert',
      text: 'مساحة الجهاز على وشك النفاد: متبقٍ 1.5 غيغابايت فقط — قد يتوقف حفظ الفواتير. أفرغ مساحة الآن (بيانات البرنامج 1.0 غيغابايت)',
    },
  ])
  expect(banners({ storage: { ...storage, freeBytes: null } })).toEqual([])
})
