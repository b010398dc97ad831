/*
 * Builds the update controller for the configured feed and sets its background checks going. The
 * address is examined first, then the controller is made and started; a throw at any of these
 * steps is recorded as a warning and leaves the caller with undefined. The same address serves the
 * host's update client and the lookup of the published version.
 */
import { UPDATE_FEED_URL, UPDATE_PUBLIC_KEY } from '#common/deployment.ts'
import { isPrivate } from '#common/loopback.ts'
import type { DesktopHost } from '#host/desktop-host.ts'
import { type BackgroundJobs, exchange, type Restart, recordDiagnostic } from '#main/runtime/index.ts'
import { UpdateController } from './update-controller.ts'

const TIMEOUT_MS = 30_000
const MAX_MANIFEST_LENGTH = 65_536

interface UpdaterParts {
  readonly host: Pick<DesktopHost, 'version' | 'followUpdates'>
  readonly jobs: BackgroundJobs
  readonly restart: Restart
}

/** Keeps an installed build current. Undefined where it can't: the shop then trades on without. */
export function startUpdater({ host, jobs, restart }: UpdaterParts): UpdateController | undefined {
  try {
    const address = feedAddress(UPDATE_FEED_URL)
    const updater = new UpdateController(
      tell => host.followUpdates({ address, publicKey: UPDATE_PUBLIC_KEY }, tell),
      {
        currentVersion: host.version,
        restart: () => restart.afterAnswer(),
        publishedVersion: () => publishedVersion(address),
      },
    )
    updater.start(jobs)
    return updater
  } catch (failure) {
    const reason = failure instanceof Error ? failure.message : failure
    recordDiagnostic('warn', 'update', `Auto-update could not start: ${reason}`)
  }
}

function feedAddress(text: string): string {
  // These throws end in the catch of `startUpdater`, as does the one of `new URL` for a malformed
  // address.
  if (text === '') throw new Error('this build names no update feed')
  if (!isPrivate(new URL(text))) throw new Error('the address of the update feed must use https')
  return text.replace(/\/+$/, '')
}

/** The version that the feed names, whether or not this build may install it. */
async function publishedVersion(feed: string): Promise<string | null> {
  const { ok, text } = await exchange(`${feed}/latest.yml`, {
    headers: { 'Cache-Control': 'no-cache' },
    timeoutMs: TIMEOUT_MS,
    longestAnswer: MAX_MANIFEST_LENGTH,
  })
  // The `m` flag finds the key at the start of any line. `version: "1.1.0"` gives 1.1.0, whereas
  // `version: v1.1.0` gives null, since the value must begin with a digit.
  return (ok && /^version:\s*["']?(\d[^\s"']*)/m.exec(text)?.[1]) || null
}
