/*
 * Answers requests about updates and words the update line of the support report. A check reads
 * the channel configuration anew and asks the manifest, while state and installation go to the
 * updater. As that may be undefined, they then answer `NO_UPDATE` and `ok: false` instead of
 * failing.
 */
import type { DesktopHost } from '#host/desktop-host.ts'
import { type Handler, handler, recordDiagnostic } from '#main/runtime/index.ts'
import { checkForUpdates } from './manifest-check.ts'
import { resolveUpdateChannelConfig } from './update-channel.ts'
import { NO_UPDATE, type UpdateController } from './update-controller.ts'

/** The updater starts after the window, so it is asked for at each request. */
export const updatesHandlers = (
  { version }: Pick<DesktopHost, 'version'>,
  updater: () => UpdateController | undefined,
): readonly Handler[] => [
  handler('updates:check', 'settings.read', () => checkForUpdates(version, resolveUpdateChannelConfig())),
  handler('updates:get-channel', 'none', () => resolveUpdateChannelConfig()),
  handler('updater:get-state', 'none', () => updater()?.getState() ?? NO_UPDATE),
  handler('updater:install-now', 'none', () => {
    // False without an updater as well as before a download is ready, so the diagnostic stands
    // only for a restart really asked for.
    const ok = updater()?.installNow() ?? false
    if (ok) recordDiagnostic('info', 'update', 'User chose to install the downloaded update now')
    return { ok }
  }),
]

/** The line of the support report. */
export function updateStatusText(updater: UpdateController | undefined): string {
  if (!updater) return 'not configured'
  const { status, version } = updater.getState()
  return version ? `${status} ${version}` : status
}
