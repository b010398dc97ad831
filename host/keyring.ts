import { createHash, randomBytes } from 'node:crypto'
import { existsSync, readFileSync } from 'node:fs'
import { join } from 'node:path'
import { MasterKeyUnreadable } from './desktop-host.ts'
import { keyFile, MASTER_KEY_BYTES, writeKeyFile } from './key-file.ts'
import type { Outcome, System } from './system.ts'
import { windowsMasterKey } from './windows-master-key.ts'

const service = 'KOLVENPOS'
const timeoutMs = 5_000
const markForm = /^[\da-f]{64}$/

/**
 * The data folder's master key of this number, made at its first use; undefined when the keyring is unreachable. Throws
 * a `MasterKeyUnreadable` when the key was made earlier and the system no longer gives it.
 */
export function readMasterKey(system: System, userData: string, number: number): Buffer | undefined {
  const file = keyFile(userData, number)
  const account = number === 1 ? 'master-key' : `master-key-${number}`
  switch (system.platform) {
    case 'win32':
      return windowsMasterKey(system, file)
    case 'darwin':
      return keyFrom(system, securityTool(account), file)
    default:
      return hasSessionBus(system) ? keyFrom(system, secretTool(account), file) : undefined
  }
}

interface KeyringTool {
  readonly program: string
  readonly find: readonly string[]
  readonly secretIn: (outcome: Outcome) => string | undefined
  /** True when the keyring answered that it holds no such secret, and not when it is locked or failed. */
  readonly saysAbsent: (outcome: Outcome) => boolean
  readonly store: readonly string[]
  /** The secret goes in by stdin, because other processes can see arguments. */
  readonly storeInput: (secret: string) => string
}

const secretTool = (account: string): KeyringTool => ({
  program: 'secret-tool',
  // unlike `lookup`, `search` tells a locked keyring from an empty one, and shows no unlock prompt
  find: ['search', 'service', service, 'account', account],
  secretIn: ({ stdout }) => /^secret = (\w+)$/m.exec(stdout)?.[1],
  saysAbsent: ({ status, stdout }) => status === 0 && stdout === '',
  store: ['store', `--label=${service}`, 'service', service, 'account', account],
  storeInput: secret => secret,
})

const securityTool = (account: string): KeyringTool => ({
  program: 'security',
  find: ['find-generic-password', '-s', service, '-a', account, '-w'],
  secretIn: ({ status, stdout }) => (status === 0 ? stdout.trim() : undefined),
  saysAbsent: ({ status }) => status === 44,
  store: ['-i'],
  storeInput: secret => `add-generic-password -s ${service} -a ${account} -w ${secret}\n`,
})

function keyFrom(system: System, tool: KeyringTool, file: string): Buffer | undefined {
  const run = (args: readonly string[], input = '') =>
    system.run({ program: tool.program, args, input }, timeoutMs)
  const mark = readMark(file)
  let found = run(tool.find)
  if (tool.saysAbsent(found)) {
    if (mark) throw new MasterKeyUnreadable(file, 'The keyring no longer holds it.')
    run(tool.store, tool.storeInput(randomBytes(MASTER_KEY_BYTES).toString('hex')))
    // read it back: use only the key that was really stored
    found = run(tool.find)
  }
  const key = Buffer.from(tool.secretIn(found) ?? '', 'hex')
  if (key.length !== MASTER_KEY_BYTES) return undefined
  if (mark === markOf(key)) return key
  // a damaged mark doesn't speak against the key
  if (mark && markForm.test(mark)) throw new MasterKeyUnreadable(file, 'The keyring holds another one.')
  writeKeyFile(file, markOf(key))
  return key
}

/** Tells that a key was made, and which, without giving it away. */
const markOf = (key: Buffer): string => createHash('sha256').update(key).digest('hex')

function readMark(file: string): string | undefined {
  try {
    return existsSync(file) ? readFileSync(file, 'utf8') : undefined
  } catch (failure) {
    throw new MasterKeyUnreadable(file, String(failure))
  }
}

function hasSessionBus({ environment }: System): boolean {
  const { DBUS_SESSION_BUS_ADDRESS: bus, XDG_RUNTIME_DIR: runtimeFolder } = environment
  return Boolean(bus || (runtimeFolder && existsSync(join(runtimeFolder, 'bus'))))
}
