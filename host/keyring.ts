import { randomBytes } from 'node:crypto'
import { existsSync } from 'node:fs'
import { join } from 'node:path'
import type { Outcome, System } from './system.ts'
import { windowsMasterKey } from './windows-master-key.ts'

const service = 'KOLVENPOS'
const account = 'master-key'
const timeoutMs = 5_000

/**
 * The OS user's master key, created on first use; undefined when the keyring is unreachable. Throws on
 * Windows when the key exists but can't be read.
 */
export function readMasterKey(system: System, userData: string): Buffer | undefined {
  switch (system.platform) {
    case 'win32':
      return windowsMasterKey(system, join(userData, 'secure-storage.key'))
    case 'darwin':
      return keyFrom(system, securityTool)
    default:
      return hasSessionBus(system) ? keyFrom(system, secretTool) : undefined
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

const secretTool: KeyringTool = {
  program: 'secret-tool',
  // unlike `lookup`, `search` tells a locked keyring from an empty one, and shows no unlock prompt
  find: ['search', 'service', service, 'account', account],
  secretIn: ({ stdout }) => /^secret = (\w+)$/m.exec(stdout)?.[1],
  saysAbsent: ({ status, stdout }) => status === 0 && stdout === '',
  store: ['store', `--label=${service}`, 'service', service, 'account', account],
  storeInput: secret => secret,
}

const securityTool: KeyringTool = {
  program: 'security',
  find: ['find-generic-password', '-s', service, '-a', account, '-w'],
  secretIn: ({ status, stdout }) => (status === 0 ? stdout.trim() : undefined),
  saysAbsent: ({ status }) => status === 44,
  store: ['-i'],
  storeInput: secret => `add-generic-password -s ${service} -a ${account} -w ${secret}\n`,
}

function keyFrom(system: System, tool: KeyringTool): Buffer | undefined {
  const run = (args: readonly string[], input = '') =>
    system.run({ program: tool.program, args, input }, timeoutMs)
  let found = run(tool.find)
  if (tool.saysAbsent(found)) {
    run(tool.store, tool.storeInput(randomBytes(32).toString('hex')))
    // read it back: use only the key that was really stored
    found = run(tool.find)
  }
  const key = Buffer.from(tool.secretIn(found) ?? '', 'hex')
  return key.length === 32 ? key : undefined
}

function hasSessionBus({ environment }: System): boolean {
  const { DBUS_SESSION_BUS_ADDRESS: bus, XDG_RUNTIME_DIR: runtimeFolder } = environment
  return Boolean(bus || (runtimeFolder && existsSync(join(runtimeFolder, 'bus'))))
}
