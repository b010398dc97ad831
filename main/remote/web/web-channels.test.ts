/*
 * Holds the complete list of what the channel table keeps from browsers. A closed channel appears
 * by its own name if its group has open ones, and as `group:*` if the whole group is closed.
 */
import { expect, test } from 'vitest'
import { IPC_CHANNELS } from '#contract/channels.ts'
import { isWebChannelAllowed } from './web-channels.ts'

/**
 * Cuts at the first colon, so `auth:bootstrap:create` belongs to `auth`.
 */
const groupOf = (channel: string) => channel.slice(0, channel.indexOf(':'))

test('of the channel table, browsers may call everything but this', () => {
  const table = Object.values(IPC_CHANNELS)
  const openGroups = new Set(table.filter(isWebChannelAllowed).map(groupOf))
  const closed = table
    .filter(channel => !isWebChannelAllowed(channel))
    .map(channel => (openGroups.has(groupOf(channel)) ? channel : `${groupOf(channel)}:*`))

  // The set folds repeats: every channel of a closed group `sync` turns into the same `sync:*`.
  expect([...new Set(closed)].sort()).toEqual([
    'accounting:attach',
    'accounting:open-attachment',
    'ai:*',
    'app:open-site',
    'app:runtime-info',
    'auth:bootstrap:create',
    'backup:*',
    'database:storage',
    'export:*',
    'online-orders:*',
    'online-site:*',
    'pos-sync:*',
    'printing:export-invoice-pdf',
    'printing:export-invoices-pdf',
    'printing:export-preview-pdf',
    'printing:list-printers',
    'printing:print-receipt',
    'printing:test-print',
    'products:export',
    'products:import-template',
    'purchases:export-data',
    'purchases:print',
    'sales:export-invoices',
    'support:*',
    'sync:*',
    'updater:*',
    'updates:*',
  ])
})

// An open group isn't enough for a name that the table lacks, as `sales:invented` shows; `zatca:`
// names are exempt from the table but not from the desktop pattern.
test.each([
  ['zatca:onboard', true],
  ['zatca:export-archive', false],
  ['diagnostics:report', true],
  ['cloud-workspace:migrate', false],
  ['sales:reset-password', false],
  ['sales:invented', false],
])('outside the table: %s %s', (channel, allowed) => expect(isWebChannelAllowed(channel)).toBe(allowed))
