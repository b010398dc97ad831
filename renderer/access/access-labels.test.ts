/*
 * Checks the wording of permissions, audit entries and names in both directions, and the
 * conversion between local date fields and UTC. Keys without a label must come back readable or
 * unchanged, never as an error.
 */
import { expect, test } from 'vitest'
import { builtInName } from '#common/built-in-names.ts'
import { PERMISSION_KEYS } from '#contract/permissions.ts'
import { shellLabel } from '#renderer/ui/language.ts'
import { fromLocalInputValue, toLocalInputValue } from '#renderer/ui/local-time.ts'
import {
  auditFieldLabel,
  formatAuditActionLabelLocalized,
  formatAuditEntityLabel,
  formatPageLabel,
} from './audit-format.ts'
import {
  formatPermissionLabel,
  permissionActions,
  permissionGroupLabel,
  permissionModules,
} from './permission-labels.ts'

test('every permission has a label for its module and its action', () => {
  // Looks at the first two parts of a key alone: "auth.session.restore" would be checked as "auth"
  // and "session".
  const unnamed = PERMISSION_KEYS.filter(key => {
    const [module = '', action = ''] = key.split('.')
    return !permissionModules[module] || !permissionActions[action]
  })
  expect(unnamed).toEqual([])
})

// Arabic puts the action before the module. "constructor" is tried because plain objects inherit a
// property of that name, which a careless lookup would take for a label.
test.each([
  ['auth.session.restore', 'Sign-in / Restore session', 'استعادة الجلسة / تسجيل الدخول'],
  ['zatca.manage', 'ZATCA / Manage', 'إدارة / ZATCA'],
  ['robots.constructor', 'robots / constructor', 'constructor / robots'],
])('the permission %s reads %s', (key, en, ar) => {
  expect(formatPermissionLabel(key, 'ltr')).toBe(en)
  expect(formatPermissionLabel(key, 'rtl')).toBe(ar)
})

test.each([
  ['auth.login', 'تسجيل دخول'],
  ['auth.login.success', 'تسجيل دخول ناجح'],
  ['coupon-book.re_issue', 'Coupon book · Re issue'],
])('the action %s reads %s in Arabic', (action, text) =>
  expect(formatAuditActionLabelLocalized(action, 'rtl')).toBe(text),
)

test('names without a label are shown as they are stored', () => {
  // Stands in for the translate function that components get from a hook, fixed here to Arabic.
  const t = (label: { en: string; ar: string }) => shellLabel(label, 'rtl')
  expect([builtInName('Manager', t), builtInName('constructor', t)]).toEqual(['مدير', 'constructor'])
  expect([auditFieldLabel('isActive', t), auditFieldLabel('role', t)]).toEqual(['الحالة', 'role'])
  expect(formatAuditEntityLabel('RestaurantOrder', 'rtl')).toBe('RestaurantOrder')
  expect([permissionGroupLabel('AI', 'rtl'), permissionGroupLabel('Robots', 'rtl')]).toEqual([
    'الذكاء الاصطناعي',
    'Robots',
  ])
  expect(formatPageLabel(2, 5, 'rtl')).toBe('الصفحة 2 من 5')
})

test('date fields hold local time, requests hold UTC', () => {
  // Month 2 is March. The 59 seconds and 999 milliseconds are there to show that the field value
  // drops them.
  const instant = new Date(2026, 2, 7, 8, 5, 59, 999)
  expect(toLocalInputValue(instant)).toBe('2026-03-07T08:05')
  expect(fromLocalInputValue('2026-03-07T08:05')).toBe(new Date(2026, 2, 7, 8, 5).toISOString())
  // An empty field and a five-digit year both give undefined instead of throwing.
  expect([fromLocalInputValue(''), fromLocalInputValue('20266-03-07T08:05')]).toEqual([undefined, undefined])
})
