import { spawn, spawnSync } from 'node:child_process'
import { join } from 'node:path'
import { ensureBrowser } from './browser.ts'
import { buildWhenStale } from './build.ts'
import { ensureCups } from './cups.ts'
import { installDebianPackage } from './debian-package.ts'
import { root } from './root.ts'

interface Check {
  readonly name: string
  readonly program: readonly string[]
}

const inModules = (...path: string[]) => join(root, 'node_modules', ...path)
const CHECKS: readonly Check[] = [
  {
    name: 'format and lint',
    program: [inModules('@biomejs', 'biome', 'bin', 'biome'), 'ci', '--error-on-warnings'],
  },
  { name: 'imports', program: [join(root, 'tools', 'check-imports.ts')] },
  // the service without the page's types, the screens without Node's, then all with the tests and tools
  { name: 'types', program: [inModules('typescript', 'bin', 'tsc'), '--build', 'main', 'renderer', '.'] },
  { name: 'tests', program: [inModules('vitest', 'vitest.mjs'), 'run'] },
]

ensureBrowser()
ensureCups()
if (spawnSync('openssl', ['version']).error)
  installDebianPackage('openssl', 'the tool that checks our certificates')
if (spawnSync('certutil', ['-H']).error)
  installDebianPackage('libnss3-tools', 'the tool that has the browser trust a server of ours')
await buildWhenStale()
let failed = false
for (const check of CHECKS) {
  const start = performance.now()
  console.log(`\n— ${check.name} …`)
  const passed = await run(check.program)
  console.log(
    `— ${check.name}: ${passed ? 'passed' : 'FAILED'} (${((performance.now() - start) / 1000).toFixed(1)} s)`,
  )
  failed ||= !passed
}
process.exit(failed ? 1 : 0)

function run(program: readonly string[]): Promise<boolean> {
  const child = spawn(process.execPath, program, { cwd: root, stdio: 'inherit' })
  return new Promise(resolve => child.on('exit', code => resolve(code === 0)))
}
