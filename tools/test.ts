import { spawnSync } from 'node:child_process'
import { ensureBrowser } from './browser.ts'
import { buildWhenStale } from './build.ts'
import { CHECKS, passes, TESTS } from './checks.ts'
import { ensureCups } from './cups.ts'
import { installDebianPackage } from './debian-package.ts'

ensureBrowser()
ensureCups()
if (spawnSync('openssl', ['version']).error)
  installDebianPackage('openssl', 'the tool that checks our certificates')
if (spawnSync('certutil', ['-H']).error)
  installDebianPackage('libnss3-tools', 'the tool that has the browser trust a server of ours')
await buildWhenStale()
// `npm test roles` runs only the tests whose files hold the word
const words = process.argv.slice(2)
let passed = true
if (words.length === 0)
  for (const [name, program] of Object.entries(CHECKS)) passed = (await passes(name, program)) && passed
passed = (await passes('tests', [...TESTS, ...words])) && passed
process.exit(passed ? 0 : 1)
