/*
 * Builds whatever is stale and then runs the application from the built service script. With a
 * window it also prepares the browser and the dialogs, and serves screens that are rebuilt when
 * they change. With KOLVEN_CLOUD set to 1 it runs the service alone.
 */
import { join } from 'node:path'
import { pathToFileURL } from 'node:url'
import { buildScreensWhenStale, buildWhenStale, LOADED_AT_START, SERVICE_SCRIPT } from './build.ts'
import { root } from './root.ts'
import { warnOfTakenPort } from './taken-port.ts'
import { stateOf } from './when-stale.ts'

/**
 * Taken before the build, so that a change made while building is noticed later too.
 */
const started = stateOf(LOADED_AT_START)
await buildWhenStale()
const hasWindow = process.env.KOLVEN_CLOUD !== '1'
if (hasWindow) {
  const [{ ensureBrowser }, { ensureDialogs }] = await Promise.all([
    import('./browser.ts'),
    import('./dialogs.ts'),
  ])
  ensureBrowser()
  ensureDialogs()
  await warnOfTakenPort()
}
/**
 * The import must wait for the build that writes this script. A file URL is needed because Node
 * doesn't import a Windows path with a drive letter.
 */
const service: typeof import('#main/start.ts') = await import(pathToFileURL(SERVICE_SCRIPT).href)
if (hasWindow) {
  const { serveFresh } = await import('./screens/serve-fresh.ts')
  await service.runApplication(serveFresh(join(root, 'dist'), buildChanges))
} else {
  await service.runApplication()
}

/**
 * Rebuilds the screens in any case. Code loaded at the start can't be exchanged in a running
 * process, so a change there is only reported, and again at each later call, since the first state
 * is kept.
 */
async function buildChanges(): Promise<void> {
  if (stateOf(LOADED_AT_START) !== started)
    console.error('Not only screens have changed: start the application again to run the rest.')
  await buildScreensWhenStale()
}
