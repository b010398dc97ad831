import { exchange } from '#main/runtime/index.ts'

const TIMEOUT_MS = 30_000
const MAX_MANIFEST_LENGTH = 65_536

/** The version that the feed names, whether or not this build may install it. */
export async function publishedVersion(feed: string): Promise<string | null> {
  const { ok, text } = await exchange(`${feed}/latest.yml`, {
    headers: { 'Cache-Control': 'no-cache' },
    timeoutMs: TIMEOUT_MS,
    longestAnswer: MAX_MANIFEST_LENGTH,
  })
  return (ok && /^version:\s*["']?(\d[^\s"']*)/m.exec(text)?.[1]) || null
}
