import { startUpdater } from '#main/updates/index.ts'
import type { Application } from './application.ts'
import { requestedSelfChecks } from './self-checks/index.ts'

/** Only an installed build updates itself, and not while it checks itself. */
export function keepCurrent(application: Application): void {
  const { installed } = application.host
  if (installed && requestedSelfChecks(installed).length === 0)
    application.updater = startUpdater(application)
}
