import { randomBytes } from 'node:crypto'
import { closeSync, fsyncSync, mkdirSync, openSync, readFileSync, renameSync, writeFileSync } from 'node:fs'
import { dirname } from 'node:path'
import { runPowerShell } from './powershell.ts'
import type { System } from './system.ts'

const keyLength = 32

/**
 * DPAPI encrypts for the signed-in user but stores nothing, so the encrypted key is kept in a file. That is
 * its only copy, and a transient failure looks like a permanent one: an unreadable key throws and stays
 * untouched. Returns undefined when there is no key yet and Windows can't protect a new one.
 */
export function windowsMasterKey(system: System, file: string): Buffer | undefined {
  try {
    return unprotect(system, readFileSync(file, 'utf8').trim())
  } catch (cause) {
    if (cause instanceof Error && 'code' in cause && cause.code === 'ENOENT') return newKey(system, file)
    throw new Error(`The master key in ${file} cannot be read, and was left as it is. ${messageOf(cause)}`, {
      cause,
    })
  }
}

function newKey(system: System, file: string): Buffer | undefined {
  let secret: string
  let key: Buffer
  try {
    secret = protectedData(system, 'Protect', randomBytes(keyLength).toString('base64'))
    // nothing may be encrypted with a key that the next start couldn't read back
    key = unprotect(system, secret)
  } catch (error) {
    // no secret depends on this key yet, so the machine counts as one without a keyring
    console.error(`Windows could not protect a master key. ${messageOf(error)}`)
    return undefined
  }
  store(file, secret)
  return key
}

/** Writes atomically: after a power cut the file is complete or absent. */
function store(file: string, secret: string): void {
  mkdirSync(dirname(file), { recursive: true })
  const unfinished = `${file}.tmp`
  const handle = openSync(unfinished, 'w', 0o600)
  try {
    writeFileSync(handle, secret)
    fsyncSync(handle)
    renameSync(unfinished, file)
    fsyncSync(handle) // on Windows this also flushes the rename
  } finally {
    closeSync(handle)
  }
}

function unprotect(system: System, secret: string): Buffer {
  const key = Buffer.from(protectedData(system, 'Unprotect', secret), 'base64')
  if (key.length !== keyLength) throw new Error('PowerShell answered with something that is no key.')
  return key
}

function protectedData(system: System, operation: 'Protect' | 'Unprotect', base64: string): string {
  const script = `
    Add-Type -AssemblyName System.Security
    $bytes = [Convert]::FromBase64String([Console]::In.ReadLine())
    [Convert]::ToBase64String([Security.Cryptography.ProtectedData]::${operation}($bytes, $null, 'CurrentUser'))`
  return runPowerShell(system, script, { input: `${base64}\n` })
}

const messageOf = (error: unknown): string => (error instanceof Error ? error.message : String(error))
