/*
 * Asks the page's desktop API for the database status and the version, then adds the fields of the
 * security check. It throws at the first thing that doesn't hold, so a returned object means that
 * the check passed.
 */
import type { HostWindow } from '#host/desktop-host.ts'
import { checkSecurity, executeRenderer } from './in-page.ts'

/** Checks that the bridge answers, the database is connected and the page can't reach Node. */
export async function runPhase0SmokeTest(window: HostWindow) {
  const { status, version } = await executeRenderer(
    window,
    async api => ({ status: await api.database.status(), version: await api.app.getVersion() }),
    undefined,
  )
  if (status.state !== 'connected' || status.database !== 'sqlite') {
    const path = status.filePath ? ` (${status.filePath})` : ''
    throw new Error(`Database smoke check failed: ${status.message}${path}`)
  }
  return {
    ...(await checkSecurity(window)),
    databaseState: status.state,
    database: status.database,
    databasePath: status.filePath ?? null,
    version,
  }
}
