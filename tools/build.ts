import { spawn } from 'node:child_process'
import { mkdirSync, mkdtempSync, renameSync, rmSync } from 'node:fs'
import { dirname, join } from 'node:path'
import { root } from './root.ts'
import { whenStale } from './when-stale.ts'

/** The service process, as `npm start` and the stories run it. */
export const SERVICE_SCRIPT = join(root, 'dist', 'service', 'start.js')

/** Builds the screens, the bridge script and the service, as far as their sources have changed. */
export async function buildWhenStale(): Promise<void> {
  await Promise.all([buildScreensWhenStale(), buildServiceWhenStale()])
}

const buildScreensWhenStale = (): Promise<void> =>
  whenStale(
    'screens',
    ['renderer', 'bridge', 'contract', 'common', 'vite.config.ts', 'vite.bridge.config.ts'],
    () => Promise.all([vite('vite.config.ts'), vite('vite.bridge.config.ts')]),
  )

const buildServiceWhenStale = (): Promise<void> =>
  whenStale('service', ['main', 'host', 'contract', 'common', 'vite.service.config.ts'], async () => {
    // built aside and renamed: somebody may be starting the service just now
    mkdirSync(dirname(SERVICE_SCRIPT), { recursive: true })
    const aside = mkdtempSync(`${dirname(SERVICE_SCRIPT)}-`)
    try {
      await vite('vite.service.config.ts', '--outDir', aside)
      renameSync(join(aside, 'start.js'), SERVICE_SCRIPT)
    } finally {
      rmSync(aside, { recursive: true })
    }
  })

function vite(config: string, ...options: string[]): Promise<void> {
  const program = join(root, 'node_modules', 'vite', 'bin', 'vite.js')
  const args = [program, 'build', '--config', config, '--logLevel', 'warn', ...options]
  const child = spawn(process.execPath, args, { cwd: root, stdio: ['ignore', 'inherit', 'inherit'] })
  return new Promise((resolve, reject) => {
    child.on('exit', code => (code === 0 ? resolve() : reject(new Error(`The build of ${config} failed`))))
  })
}

if (import.meta.main) await buildWhenStale()
