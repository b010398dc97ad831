import { spawnSync } from 'node:child_process'
import { existsSync } from 'node:fs'
import { findProgram } from '#host/find-program.ts'
import { thisSystem } from '#host/this-system.ts'

/** Installs the package of a program that is missing. */
export function ensureProgram(program: string, name: string, purpose: string, ...options: string[]): void {
  if (!findProgram(thisSystem, [program])) installDebianPackage(name, purpose, ...options)
}

/** Installs one of the system's packages, where the system is Debian and the user may do that. */
export function installDebianPackage(name: string, purpose: string, ...options: string[]): void {
  if (process.getuid?.() !== 0 || !existsSync('/usr/bin/apt-get')) return
  console.error(`Installing ${purpose} (${name}, from the system's packages) …`)
  if (aptGet('install', '-y', ...options, name)) return
  aptGet('update')
  aptGet('install', '-y', ...options, name)
}

function aptGet(...args: string[]): boolean {
  const env = { ...process.env, DEBIAN_FRONTEND: 'noninteractive' }
  return spawnSync('apt-get', ['-qq', ...args], { env, stdio: ['ignore', 'ignore', 'inherit'] }).status === 0
}
