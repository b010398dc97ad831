import { spawn } from 'node:child_process'
import { createHash } from 'node:crypto'
import { existsSync, globSync, readFileSync, statSync, writeFileSync } from 'node:fs'
import { join } from 'node:path'
import { root } from './root.ts'

const SOURCES = [
  '{renderer,bridge,contract,common}/**/*.{ts,tsx,css,html,svg,woff2}',
  'vite*.config.ts',
  'package-lock.json',
]
const stamp = join(root, 'dist', 'built-from')

/** Builds the screens and the bridge script when their sources have changed since the last time. */
export async function buildWhenStale(): Promise<void> {
  const sources = stateOfSources()
  if (existsSync(stamp) && readFileSync(stamp, 'utf8') === sources) return
  console.error('Building the screens …')
  await Promise.all([vite('vite.config.ts'), vite('vite.bridge.config.ts')])
  writeFileSync(stamp, sources)
}

function stateOfSources(): string {
  const hash = createHash('sha256')
  for (const name of globSync(SOURCES, { cwd: root }).sort()) {
    if (name.includes('.test.')) continue
    const { size, mtimeMs } = statSync(join(root, name))
    hash.update(`${name} ${size} ${mtimeMs}\n`)
  }
  return hash.digest('hex')
}

function vite(config: string): Promise<void> {
  const program = join(root, 'node_modules', 'vite', 'bin', 'vite.js')
  const child = spawn(process.execPath, [program, 'build', '--config', config, '--logLevel', 'warn'], {
    cwd: root,
    stdio: ['ignore', 'inherit', 'inherit'],
  })
  return new Promise((resolve, reject) => {
    child.on('exit', code => (code === 0 ? resolve() : reject(new Error(`The build of ${config} failed`))))
  })
}

if (import.meta.main) await buildWhenStale()
