import type { DesktopApi } from '#contract/desktop-api.ts'
import type { HostWindow } from '#host/desktop-host.ts'
import { assertSecure, executeRenderer } from './in-page.ts'

/** The bridge answers, the database is there, and the page can't reach the machine. */
export async function runPhase0SmokeTest(window: HostWindow) {
  const { status, version, security } = await executeRenderer(window, flow, undefined)
  if (status.state !== 'connected' || status.database !== 'sqlite') {
    const path = status.filePath ? ` (${status.filePath})` : ''
    throw new Error(`Database smoke check failed: ${status.message}${path}`)
  }
  assertSecure(security)
  return {
    secureContextIsolation: security.contextIsolation,
    hostRuntimeInPage: false,
    databaseState: status.state,
    database: status.database,
    databasePath: status.filePath ?? null,
    version,
  }
}

async function flow() {
  const page = globalThis as typeof globalThis & { desktopApi?: DesktopApi }
  const api = page.desktopApi
  if (!api) throw new Error('Secure desktop API was not exposed')
  return {
    status: await api.database.status(),
    version: await api.app.getVersion(),
    security: {
      contextIsolation: api.security.contextIsolation,
      hostRuntimeInPage: 'require' in page || 'process' in page,
    },
  }
}
