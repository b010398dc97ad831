import { spawn } from 'node:child_process'
import { mkdirSync, readdirSync, renameSync, rmSync } from 'node:fs'
import { dirname, join } from 'node:path'
import { text } from 'node:stream/consumers'
import { root } from './root.ts'
import { putScreensInPlace } from './screens/put-in-place.ts'
import { type BuiltPart, whenStale } from './when-stale.ts'

/** The service process, as `npm start` and the stories run it. */
export const SERVICE_SCRIPT = join(root, 'dist', 'service', 'start.js')

const SCREENS: BuiltPart = {
  name: 'screens',
  sources: ['renderer', 'bridge', 'contract', 'common', 'vite.config.ts'],
  async build(aside) {
    await vite('vite.config.ts', aside)
    putScreensInPlace(aside, join(root, 'dist'))
  },
}

const BRIDGE: BuiltPart = {
  name: 'bridge',
  sources: ['bridge', 'contract', 'common', 'vite.bridge.config.ts'],
  async build(aside) {
    await vite('vite.bridge.config.ts', aside)
    replaceFiles(aside, join(root, 'dist', 'bridge'))
  },
}

const SERVICE: BuiltPart = {
  name: 'service',
  sources: ['main', 'host', 'contract', 'common', 'tools/build-service.ts'],
  async build(aside) {
    await run(join(root, 'tools', 'build-service.ts'), aside)
    replaceFiles(aside, dirname(SERVICE_SCRIPT))
  },
}

/** What a window and its service load once: a change shows after the next `npm start`. */
export const LOADED_AT_START: readonly string[] = [...new Set([...BRIDGE.sources, ...SERVICE.sources])]

/** Builds the screens, the bridge script and the service, as far as their sources have changed. */
export async function buildWhenStale(): Promise<void> {
  await Promise.all([SCREENS, BRIDGE, SERVICE].map(whenStale))
}

export const buildScreensWhenStale = (): Promise<void> => whenStale(SCREENS)

/** One by one, and never without a file: somebody may be starting the service just now. */
function replaceFiles(built: string, folder: string): void {
  mkdirSync(folder, { recursive: true })
  const files = readdirSync(built)
  for (const file of files) renameSync(join(built, file), join(folder, file))
  for (const file of readdirSync(folder)) if (!files.includes(file)) rmSync(join(folder, file))
}

const vite = (config: string, folder: string): Promise<void> =>
  run(
    join(root, 'node_modules', 'vite', 'bin', 'vite.js'),
    ...['build', '--config', config, '--outDir', folder, '--logLevel', 'warn'],
  )

/** In a process of its own: `npm start` goes on as the service, and must not keep the bundler's memory. */
async function run(...command: string[]): Promise<void> {
  const child = spawn(process.execPath, command, {
    cwd: root,
    stdio: ['ignore', 'pipe', 'pipe'],
    // the test runner sets "test", which would put React's development code into the screens
    env: { ...process.env, NODE_ENV: 'production' },
  })
  const ended = new Promise<number | null>(resolve => child.on('exit', resolve))
  const [code, ...said] = await Promise.all([ended, text(child.stdout), text(child.stderr)])
  // without the bundler's own stack
  const message = said
    .join('')
    .replace(/\n +at .*node_modules.*/g, '')
    .trim()
  if (code !== 0) throw new Error(message || `${command.join(' ')} ended with ${code}`)
  if (message) console.error(message)
}

if (import.meta.main) await buildWhenStale()
