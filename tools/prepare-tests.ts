import { ensureBrowser } from './browser.ts'
import { buildWhenStale } from './build.ts'
import { ensureCups } from './cups.ts'
import { ensureProgram } from './debian-package.ts'
import { ensureWindowsCompiler } from './package/windows-compiler.ts'

/** Installs the programs that the tests need, and builds the application that they start. */
export async function prepareTests(): Promise<void> {
  ensureBrowser()
  ensureCups()
  ensureProgram('openssl', 'openssl', 'the tool that checks our certificates')
  ensureProgram('certutil', 'libnss3-tools', 'the tool that has the browser trust a server of ours')
  ensureWindowsCompiler()
  await buildWhenStale()
}
