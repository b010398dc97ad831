/*
 * Tests the shell store together with its storage and the language module, loading them anew for
 * each simulated restart. A map stands in for localStorage and outlives the restarts within a
 * test, so one load can read what an earlier one saved. It is emptied after each test. The last
 * test is about filling placeholders in labels only.
 */
import { afterEach, expect, test, vi } from 'vitest'
import { fill, shellLabel } from '#renderer/ui/language.ts'

const KEY = 'brisk-counter-shell'
const entries = new Map<string, string>()
const storage = {
  getItem: (key: string) => entries.get(key) ?? null,
  setItem: (key: string, value: string) => entries.set(key, value),
}

afterEach(() => {
  vi.unstubAllGlobals()
  entries.clear()
})

/** Loads the page's store afresh, as a restart does. */
async function restart({ path = '/', localStorage = storage } = {}) {
  // The storage key and the saved state are read while the modules load, so the module cache must
  // be cleared and `window` replaced before the imports below.
  vi.resetModules()
  vi.stubGlobal('window', { location: { pathname: path }, localStorage })
  const { useShellStore } = await import('./shell-store.ts')
  const { currentDirection, setDirection, toggleDirection } = await import('#renderer/ui/language.ts')
  // Returns a function because `getState()` is a snapshot: each call reads the state as it is by
  // then.
  return () => ({ ...useShellStore.getState(), direction: currentDirection(), setDirection, toggleDirection })
}

test('the first start shows Arabic, the dashboard and both notifications', async () => {
  const shell = await restart()
  expect(shell()).toMatchObject({
    direction: 'rtl',
    theme: 'light',
    businessMode: null,
    currentRouteId: 'dashboard',
    sidebarCollapsed: false,
    notifications: [
      { id: 'branch-unconfigured', read: false },
      { id: 'shift-not-started', read: false },
    ],
  })
})

test("a restart keeps the user's choices but not the current route", async () => {
  const before = await restart()
  before().toggleDirection()
  before().toggleTheme()
  before().setBusinessMode('restaurant')
  before().toggleSidebar()
  before().dismissNotification('branch-unconfigured')
  before().dismissNotification('shift-not-started')
  before().setCurrentRouteId('orders')
  // The branch isn't saved, so it is back to its dash after the restart.
  before().setBranch({ name: 'Olaya', code: 'R1' })

  const after = await restart()
  expect(after()).toMatchObject({
    direction: 'ltr',
    theme: 'dark',
    businessMode: 'restaurant',
    sidebarCollapsed: true,
    notifications: [],
    currentRouteId: 'dashboard',
    branch: { name: '—' },
  })
})

test('only the valid fields of a damaged entry are restored', async () => {
  // Just the theme is valid here: the direction is unknown, the flag is a text and the
  // notification lacks most of its fields.
  const saved = { direction: 'up', theme: 'dark', sidebarCollapsed: 'yes', notifications: [{ id: 'x' }] }
  entries.set(KEY, JSON.stringify(saved))
  const shell = await restart()
  expect(shell()).toMatchObject({ direction: 'rtl', theme: 'dark', sidebarCollapsed: false })
  expect(shell().notifications).toHaveLength(2)
  // The first is broken JSON and makes the parser throw; the other two parse but aren't objects.
  for (const damaged of ['{', 'null', '7']) {
    entries.set(KEY, damaged)
    expect((await restart())()).toMatchObject({ direction: 'rtl', theme: 'light' })
  }
})

test('the screens work without localStorage', async () => {
  const refuse = () => {
    throw new DOMException('Access is denied', 'SecurityError')
  }
  const shell = await restart({ localStorage: { getItem: refuse, setItem: refuse } })
  // This change triggers a save that throws inside `setItem`; the theme must change all the same.
  shell().setTheme('dark')
  expect(shell()).toMatchObject({ direction: 'rtl', theme: 'dark' })
})

test('each hosted workspace keeps a state of its own', async () => {
  // Changing the direction makes each page write its entry. The first two paths share the plain
  // key, so four paths leave three entries.
  for (const path of ['/', '/tables/', '/t/olaya/', '/t/malaz/index.html'])
    (await restart({ path }))().setDirection('ltr')
  expect([...entries.keys()]).toEqual([KEY, `${KEY}:olaya`, `${KEY}:malaz`])
})

test('the route is reset only when the business mode really changes', async () => {
  const shell = await restart()
  const pageAfter = (mode: 'retail' | 'restaurant' | null) => {
    // Moves off the dashboard first, otherwise a reset couldn't be told from no change.
    shell().setCurrentRouteId('invoices')
    shell().setBusinessMode(mode)
    return shell().currentRouteId
  }
  // The calls run in this order and each starts from the mode the previous one left: null to
  // retail resets, retail again doesn't, retail to restaurant does, and null never does.
  expect([pageAfter('retail'), pageAfter('retail'), pageAfter('restaurant'), pageAfter(null)]).toEqual([
    'dashboard',
    'invoices',
    'dashboard',
    'invoices',
  ])
})

test('the no-shift notification comes back on every sync, the no-branch one does not', async () => {
  const shell = await restart()
  const told = () => shell().notifications.map(({ id, read }) => `${id}${read ? ' read' : ''}`)
  // Marked as read first, so that the returning notification can be recognised as a new, unread
  // one.
  shell().markAllNotificationsRead()
  shell().syncShiftNotifications(true, false)
  shell().syncShiftNotifications(true, false)
  expect(told()).toEqual(['shift-not-started', 'branch-unconfigured read'])
  shell().syncShiftNotifications(true, true)
  shell().dismissNotification('branch-unconfigured')
  shell().syncBranchNotifications(false)
  expect(told()).toEqual([])
})

test('placeholders are filled in either language', () => {
  const label = { en: '{name} has {count}', ar: 'لدى {name} {count}' }
  // "$&" has a special meaning in the replacement text of `String.replace`, yet it must come out
  // literally.
  expect(fill(shellLabel(label, 'ltr'), { count: 3, name: '$& Co' })).toBe('$& Co has 3')
  expect(fill(shellLabel(label, 'rtl'), { count: 3 })).toBe('لدى {name} 3')
})
