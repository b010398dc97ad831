import { expect, test, vi } from 'vitest'
import { beforeFirstHttps } from './before-first-https.ts'

const { fetch: send } = globalThis
const ADDRESS = 'https://127.0.0.1:1'

test.each<[string, () => Promise<void>]>([
  ['has failed', () => Promise.reject(new Error('The system gave no certificates.'))],
  ['takes longer than the request may', () => new Promise(() => {})],
])('a preparation that %s keeps no request from its own end', async (_, prepare) => {
  const prepared = vi.fn(prepare)
  beforeFirstHttps(prepared)
  try {
    for (const signal of [AbortSignal.timeout(50), AbortSignal.timeout(50)])
      await expect(fetch(ADDRESS, { signal })).rejects.toThrow(/fetch failed|timeout/)
    expect(prepared).toHaveBeenCalled()
  } finally {
    globalThis.fetch = send
  }
})
