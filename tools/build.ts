import { spawn } from 'node:child_process'
import { mkdirSync, mkdtempSync, readdirSync, renameSync, rmSync } from 'node:fs'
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
  whenStale('service', ['main', 'host', 'contract', 'common', 'tools/build-service.ts'], async () => {
    // built aside and renamed: somebody may be starting the service just now
    const folder = dirname(SERVICE_SCRIPT)
    mkdirSync(folder, { recursive: true })
    const aside = mkdtempSync(`${folder}-`)
    try {
      await run(join(root, 'tools', 'build-service.ts'), aside)
      const built = readdirSync(aside)
      for (const script of built) renameSync(join(aside, script), join(folder, script))
      for (const script of readdirSync(folder)) if (!built.includes(script)) rmSync(join(folder, script))
    } finally {
      rmSync(aside, { recursive: true })
    }
  })

const vite = (config: string): Promise<void> =>
  run(join(root, 'node_modules', 'vite', 'bin', 'vite.js'), 'build', '--config', config, '--logLevel', 'warn')

/** In a process of its own: `npm start` goes on as the service, and must not keep the bundler's memory. */
function run(...command: string[]): Promise<void> {
  const child = spawn(process.execPath, command, {
    cwd: root,
    stdio: ['ignore', 'inherit', 'inherit'],
    // the test runner sets "test", which would put React's development code into the screens
    env: { ...process.env, NODE_ENV: 'production' },
  })
  return new Promise((resolve, reject) => {
    child.on('exit', code => (code === 0 ? resolve() : reject(new Error(`${command.join(' ')} failed`))))
  })
}

if (import.meta.main) await buildWhenStale()
