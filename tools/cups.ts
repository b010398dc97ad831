import { existsSync } from 'node:fs'
import { installDebianPackage } from './debian-package.ts'

const PACKAGES = [
  ['cups-daemon', '/usr/sbin/cupsd', 'the print server that we print to'],
  ['cups-client', '/usr/bin/lp', 'the programs that hand it a job'],
  ['poppler-utils', '/usr/bin/pdfinfo', 'the programs that read what was printed'],
] as const

/** Installs what `startTestCups` needs, without the drivers and network services that usually come along. */
export function ensureCups(): void {
  for (const [name, program, purpose] of PACKAGES)
    if (!existsSync(program)) installDebianPackage(name, purpose, '--no-install-recommends')
}
