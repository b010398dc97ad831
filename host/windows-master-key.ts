import { randomBytes } from 'node:crypto'
import { readFileSync } from 'node:fs'
import { MasterKeyUnreadable } from './desktop-host.ts'
import { MASTER_KEY_BYTES, writeKeyFile } from './key-file.ts'
import type { System } from './system.ts'

type Windows = Pick<System, 'protectForUser' | 'unprotectForUser'>

/**
 * Windows encrypts for the signed-in user but stores nothing, so the encrypted key is kept in a file. That is
 * its only copy, and a transient failure looks like a permanent one: an unreadable key throws and stays
 * untouched. Returns undefined when there is no key yet and Windows can't protect a new one.
 */
export function windowsMasterKey(system: Windows, file: string): Buffer | undefined {
  try {
    return unprotect(system, readFileSync(file, 'utf8').trim())
  } catch (cause) {
    if (cause instanceof Error && 'code' in cause && cause.code === 'ENOENT') return newKey(system, file)
    throw new MasterKeyUnreadable(file, messageOf(cause))
  }
}

function newKey(system: Windows, file: string): Buffer | undefined {
  let secret: string
  let key: Buffer
  try {
    secret = system.protectForUser(randomBytes(MASTER_KEY_BYTES)).toString('base64')
    // nothing may be encrypted with a key that the next start couldn't read back
    key = unprotect(system, secret)
  } catch (error) {
    // no secret depends on this key yet, so the machine counts as one without a keyring
    console.error(`Windows could not protect a master key. ${messageOf(error)}`)
    return undefined
  }
  writeKeyFile(file, secret)
  return key
}

function unprotect(system: Windows, secret: string): Buffer {
  const key = system.unprotectForUser(Buffer.from(secret, 'base64'))
  if (key.length !== MASTER_KEY_BYTES) throw new Error('It holds something that is no key.')
  return key
}

const messageOf = (error: unknown): string => (error instanceof Error ? error.message : String(error))
