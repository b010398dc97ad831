import { spawn } from 'node:child_process'
import { join } from 'node:path'
import { root } from './root.ts'

const inModules = (...path: string[]) => join(root, 'node_modules', ...path)

const biome = inModules('@biomejs', 'biome', 'bin', 'biome')

/** What `npm test` runs before the tests. */
export const CHECKS = {
  format: [biome, 'ci', '--error-on-warnings'],
  imports: [join(root, 'tools', 'check-imports.ts')],
  // the service without the page's types, the screens without Node's, then all with the tests and tools
  types: [inModules('typescript', 'bin', 'tsc'), '--build', 'main', 'renderer', '.'],
} satisfies Record<string, readonly string[]>

/** Mends what the check of the format finds, as far as that is safe. */
export const FORMAT: readonly string[] = [biome, 'check', '--write', '--error-on-warnings']

export const TESTS: readonly string[] = [inModules('vitest', 'vitest.mjs'), 'run']

/** Runs a program of ours and says how it went. */
export async function passes(name: string, program: readonly string[]): Promise<boolean> {
  const start = performance.now()
  console.log(`\n— ${name} …`)
  const child = spawn(process.execPath, program, { cwd: root, stdio: 'inherit' })
  const passed = await new Promise<boolean>(resolve => child.on('exit', code => resolve(code === 0)))
  tellResult(name, passed, start)
  return passed
}

export function tellResult(name: string, passed: boolean, start: number): void {
  const seconds = ((performance.now() - start) / 1000).toFixed(1)
  console.log(`— ${name}: ${passed ? 'passed' : 'FAILED'} (${seconds} s)`)
}
