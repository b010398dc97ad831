import { join, resolve } from 'node:path'
import type { WindowOptions } from '#host/desktop-host.ts'
import { createDesktopHost } from '#host/index.ts'
import { withoutHeapGrowth } from './assembly/heap-growth.ts'
import { isBulkImportCheck, isSelfCheck } from './assembly/self-checks/requested.ts'
import { WINDOW_FRAME } from './assembly/window-frame.ts'

const DATA_DIR_NAME = 'ORBIPOS'

const cloudMode = process.env.KOLVEN_CLOUD === '1'
// the built service lies deeper in the application's folder than this source
const toApplication = import.meta.filename.endsWith('.ts') ? '..' : '../..'
const host = createDesktopHost({ application: resolve(import.meta.dirname, toApplication) })
if (host.installed && !host.folders.userDataIsGiven)
  host.useUserDataFolder(join(host.folders.applicationData, DATA_DIR_NAME))

// `npm start` imports this file, and runs the application with screens that it serves itself
if (import.meta.main) await runApplication()

export async function runApplication(serveScreens?: WindowOptions['serve']): Promise<void> {
  if (process.argv.includes('--register-device')) {
    const { registerThisDevice } = await import('./assembly/register-this-device.ts')
    await registerThisDevice(host)
  } else {
    await startOnce(serveScreens).catch(async failure => {
      const { endFailedStart } = await import('./assembly/start-failure.ts')
      await endFailedStart(host, cloudMode, failure)
    })
  }
}

/** One process works on a data folder. A folder that can't even be locked is a failed start like any other. */
async function startOnce(serveScreens?: WindowOptions['serve']): Promise<void> {
  if (!host.requestSingleInstance({ awaitEnd: cloudMode })) {
    console.error(`${WINDOW_FRAME.title} is already running with the data folder ${host.folders.userData}.`)
    host.exit(cloudMode || isSelfCheck(host.installed) ? 1 : 0)
  }
  // the browser is slowest to start, so it starts while the rest is loaded
  if (!cloudMode && !isBulkImportCheck(host.installed)) host.prepareWindow(WINDOW_FRAME)
  await withoutHeapGrowth(async () => {
    const { start } = await import('./assembly/start.ts')
    await start(host, cloudMode, serveScreens)
  })
}
