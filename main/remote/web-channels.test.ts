/*
 * Pins the channels that stay closed to browsers although their group is open, then checks a few
 * names that the table test doesn't cover. Both sides come from `isWebChannelAllowed`, so a closed
 * channel added to an open group shows up as a difference.
 */
import { expect, test } from 'vitest'
import { IPC_CHANNELS } from '#contract/channels.ts'
import { isWebChannelAllowed } from './web-channels.ts'

test('a browser may call whole groups, less what only a desktop can do', () => {
  const closed = Object.values(IPC_CHANNELS).filter(channel => !isWebChannelAllowed(channel))
  const groupsOf = (channels: readonly string[]) => new Set(channels.map(channel => channel.split(':')[0]))
  const openGroups = groupsOf(Object.values(IPC_CHANNELS).filter(isWebChannelAllowed))

  // A group without a single open channel is left out, so closing a whole group removes its
  // entries here instead of adding more.
  expect(closed.filter(channel => openGroups.has(channel.split(':')[0])).sort()).toEqual([
    'accounting:attach',
    'accounting:open-attachment',
    'auth:bootstrap:create',
    'database:storage',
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
  ])
})

test.each([
  ['zatca:onboard', true],
  ['zatca:export-archive', false],
  ['diagnostics:report', true],
  ['cloud-workspace:migrate', false],
  ['sales:reset-password', false],
  ['sales:invented', false],
])('outside the table: %s %s', (channel, allowed) => expect(isWebChannelAllowed(channel)).toBe(allowed))
