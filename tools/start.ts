import { pathToFileURL } from 'node:url'
import { buildWhenStale, SERVICE_SCRIPT } from './build.ts'

await buildWhenStale()
if (process.env.KOLVEN_CLOUD !== '1') {
  const [{ ensureBrowser }, { ensureDialogs }] = await Promise.all([
    import('./browser.ts'),
    import('./dialogs.ts'),
  ])
  ensureBrowser()
  ensureDialogs()
}
await import(pathToFileURL(SERVICE_SCRIPT).href)
