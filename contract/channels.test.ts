/*
 * Guards the rules of the joined channel table that its types alone can't enforce. Some tests walk
 * the rows of `channels` and compare keys, channel strings, API places and flags with one another.
 * Another reads this directory and imports the subject modules, so a group that was written but
 * never joined to the table makes it fail.
 */
import { readdirSync } from 'node:fs'
import { expect, test } from 'vitest'
import type { ChannelEntry } from './channel.ts'
import { channels } from './channels.ts'

/**
 * Looked up by channel string before the general rule is tried, so a key listed here must match
 * exactly and `camelCase` is not consulted for it.
 */
const IRREGULAR: Readonly<Record<string, string>> = {
  'pos-sync:get-status': 'posSyncStatus',
  'pos-sync:generate-code': 'posSyncGenerate',
  'pos-sync:get-qr': 'posSyncQr',
  'pos-sync:rotate-token': 'posSyncRotate',
}
/**
 * Drops each colon or hyphen and raises the character after it: `customers:record-payment` becomes
 * `customersRecordPayment`.
 */
const camelCase = (channel: string) =>
  channel.replace(/[:-](.)/g, (_, letter: string) => letter.toUpperCase())

test('every channel has one key, which follows from it, and one place in the desktop API', () => {
  const entries = Object.entries<ChannelEntry>(channels)
  for (const [key, { channel, api }] of entries) {
    expect(key).toBe(IRREGULAR[channel] ?? camelCase(channel))
    expect(api).toMatch(/^[a-z]\w*\.[a-z]\w*$/i)
  }
  // A Set drops duplicates, so its size falls below the number of rows as soon as two share a
  // channel. `rowOf` depends on this: its map would keep only the later of the two.
  expect(new Set(entries.map(([, { channel }]) => channel)).size).toBe(entries.length)
  expect(new Set(entries.map(([, { api }]) => api)).size).toBe(entries.length)
})

test('the table holds every channel of every subject', async () => {
  // The pattern takes names of small letters and hyphens alone, so test files, with their second
  // dot, are left out. `channel.ts` and `channels.ts` do match and are imported as well.
  const subjects = readdirSync(import.meta.dirname).flatMap(file => /^([a-z-]+)\.ts$/.exec(file)?.[1] ?? [])
  const declared: string[] = []
  // Only exports whose name ends in `Channels` count. The function `defineChannels` ends so too,
  // but a function has no enumerable keys and adds nothing; `channels` itself, with its small c,
  // is passed over.
  for (const subject of subjects)
    for (const [name, rows] of Object.entries(await import(/* @vite-ignore */ `./${subject}.ts`)))
      if (name.endsWith('Channels')) declared.push(...Object.keys(rows as object))
  // Sorted lists are compared, not sets: a key declared by two subjects stands twice on the left
  // but once in the joined table, where the later spread replaced the earlier, and the test fails.
  expect(declared.sort()).toEqual(Object.keys(channels).sort())
})

// Sending a request twice does no harm only if it changes nothing. Comparing the offending rows
// with an empty list, instead of counting them, shows in the failure which rows they are.
test('a browser sends a look-up again by itself, so it only reads', () => {
  const lookUps = Object.values<ChannelEntry>(channels).filter(row => row.isLookUp)
  expect(lookUps.filter(row => row.does !== 'reads')).toEqual([])
})

// A stream stands in for the answer: `typed()` accepts it because it checks nothing, while an
// object or array schema would refuse it. A row without any `result` is reported too, since the
// optional chain then gives undefined.
test('a result that comes in pieces has no check, which would be given their stream', () => {
  const inPieces = Object.values<ChannelEntry>(channels).filter(row => row.answeredInPieces)
  expect(inPieces.filter(({ result }) => !result?.safeParse(new ReadableStream()).success)).toEqual([])
})
