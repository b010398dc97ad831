import { enableCompileCache } from 'node:module'
import { join } from 'node:path'
import { root } from './root.ts'

enableCompileCache(join(root, 'node_modules', '.cache', 'node'))
const { buildWhenStale } = await import('./build.ts')
await buildWhenStale()
if (process.env.KOLVEN_CLOUD !== '1') {
  const [{ ensureBrowser }, { ensureDialogs }] = await Promise.all([
    import('./browser.ts'),
    import('./dialogs.ts'),
  ])
  ensureBrowser()
  ensureDialogs()
}
await import('#main/start.ts')
