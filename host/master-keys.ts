import { existsSync, rmSync, writeFileSync } from 'node:fs'
import { join } from 'node:path'
import { type KeyTrouble, MasterKeyUnreadable } from './desktop-host.ts'
import { keyNumbers } from './key-file.ts'
import { readMasterKey } from './keyring.ts'
import { rememberKey } from './remember-key.ts'
import type { System } from './system.ts'

// a keyring keeps its password when the user's own changes
const LOCKED =
  'The keyring is locked or cannot be reached. It may open with an earlier password of this user.'

/** The master keys of a data folder. */
export interface MasterKeys {
  /** Undefined when no keyring is reachable; throws a `MasterKeyUnreadable` as long as the system refuses it. */
  current(): Buffer | undefined
  /** Those that were replaced; undefined for one that the system still refuses. */
  earlier(): readonly (Buffer | undefined)[]
  trouble(): KeyTrouble | undefined
  /** Returns false if the system keeps no new one. */
  renew(): boolean
}

export function keepMasterKeys(system: System, userData: () => string, now?: () => number): MasterKeys {
  let current = rememberKey(readNewest, now)
  let earlier: readonly (Buffer | undefined)[] | undefined
  let isLasting: boolean | undefined

  /** Its file tells the next start that this one failed. */
  const noteOfFailure = () => join(userData(), 'secure-storage.failed')

  function readNewest(): Buffer | undefined {
    try {
      const key = readMasterKey(system, userData(), keyNumbers(userData()).at(-1) ?? 1)
      rmSync(noteOfFailure(), { force: true })
      return key
    } catch (failure) {
      if (failure instanceof MasterKeyUnreadable && isLasting === undefined) {
        isLasting = existsSync(noteOfFailure())
        writeFileSync(noteOfFailure(), '')
      }
      throw failure
    }
  }

  function trouble(): KeyTrouble | undefined {
    try {
      const isLocked = current() === undefined && keyNumbers(userData()).length > 0
      return isLocked ? { reason: LOCKED, isLasting: false } : undefined
    } catch (failure) {
      if (failure instanceof MasterKeyUnreadable)
        return { reason: failure.message, isLasting: isLasting === true }
      throw failure
    }
  }

  return {
    current: () => current(),
    earlier: () => (earlier ??= keyNumbers(userData()).slice(0, -1).map(openAgain)),
    trouble,
    renew() {
      if (!trouble()?.isLasting) throw new Error('The master key may still open after a restart.')
      const next = (keyNumbers(userData()).at(-1) ?? 1) + 1
      if (!readMasterKey(system, userData(), next)) return false
      current = rememberKey(readNewest, now)
      earlier = undefined
      isLasting = undefined
      return true
    },
  }

  function openAgain(number: number): Buffer | undefined {
    try {
      return readMasterKey(system, userData(), number)
    } catch {
      return undefined
    }
  }
}
