import { expect, test } from 'vitest'
import type { ChannelEntry } from './channel.ts'
import { channels, IPC_CHANNELS } from './channels.ts'

const IRREGULAR: Readonly<Record<string, string>> = {
  'pos-sync:get-status': 'posSyncStatus',
  'pos-sync:generate-code': 'posSyncGenerate',
  'pos-sync:get-qr': 'posSyncQr',
  'pos-sync:rotate-token': 'posSyncRotate',
}
const camelCase = (channel: string) =>
  channel.replace(/[:-](.)/g, (_, letter: string) => letter.toUpperCase())

test('every channel has one key, which follows from it, and one place in the desktop API', () => {
  const entries = Object.entries<ChannelEntry>(channels)
  for (const [key, { channel, api }] of entries) {
    expect(key).toBe(IRREGULAR[channel] ?? camelCase(channel))
    expect(api).toMatch(/^[a-z]\w*\.[a-z]\w*$/i)
  }
  expect(new Set(entries.map(([, { channel }]) => channel)).size).toBe(entries.length)
  expect(new Set(entries.map(([, { api }]) => api)).size).toBe(entries.length)
  expect(Object.keys(IPC_CHANNELS)).toHaveLength(260)
  expect(entries).toHaveLength(260 + 25)
})

test('a result that comes in pieces has no check, which would be given their stream', () => {
  const inPieces = Object.values<ChannelEntry>(channels).filter(row => row.answeredInPieces)
  expect(inPieces.filter(({ result }) => !result?.safeParse(new ReadableStream()).success)).toEqual([])
})
