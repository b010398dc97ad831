import { UPDATE_FEED_URL, UPDATE_PUBLIC_KEY } from '#common/deployment.ts'
import { isPrivate } from '#common/loopback.ts'
import type { DesktopHost } from '#host/desktop-host.ts'
import { type BackgroundJobs, type Restart, recordDiagnostic } from '#main/runtime/index.ts'
import { publishedVersion } from './published-version.ts'
import { UpdateController } from './update-controller.ts'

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
  if (text === '') throw new Error('this build names no update feed')
  if (!isPrivate(new URL(text))) throw new Error('the address of the update feed must use https')
  return text.replace(/\/+$/, '')
}
