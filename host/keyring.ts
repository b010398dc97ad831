import { type SpawnSyncReturns, spawnSync } from 'node:child_process'
import { randomBytes } from 'node:crypto'
import { existsSync } from 'node:fs'
import { join } from 'node:path'
import { windowsMasterKey } from './windows-master-key.ts'

const service = 'KOLVENPOS'
const account = 'master-key'
/** A locked keyring asks the user for its password; the application does not wait for that. */
const timeout = 5_000

/** The master key of the signed-in user, made at the first need; nothing when the keyring can't be reached. */
export function readMasterKey(userData: string): Buffer | undefined {
  switch (process.platform) {
    case 'win32':
      return windowsMasterKey(join(userData, 'secure-storage.key'))
    case 'darwin':
      return keyFrom(securityTool)
    default:
      return hasSessionBus() ? keyFrom(secretTool) : undefined
  }
}

interface KeyringTool {
  readonly program: string
  readonly read: readonly string[]
  /** True when the keyring answered that it holds no such secret, and not when it failed to answer. */
  readonly saysAbsent: (outcome: SpawnSyncReturns<string>) => boolean
  readonly store: readonly string[]
  /** The secret reaches the tool by its input: other processes can see arguments. */
  readonly storeInput: (secret: string) => string
}

const secretTool: KeyringTool = {
  program: 'secret-tool',
  read: ['lookup', 'service', service, 'account', account],
  saysAbsent: ({ status, stderr }) => status === 1 && stderr === '',
  store: ['store', `--label=${service}`, 'service', service, 'account', account],
  storeInput: secret => secret,
}

const securityTool: KeyringTool = {
  program: 'security',
  read: ['find-generic-password', '-s', service, '-a', account, '-w'],
  saysAbsent: ({ status }) => status === 44,
  store: ['-i'],
  storeInput: secret => `add-generic-password -s ${service} -a ${account} -w ${secret}\n`,
}

function keyFrom(tool: KeyringTool): Buffer | undefined {
  const run = (args: readonly string[], input = '') =>
    spawnSync(tool.program, args, { input, timeout, encoding: 'utf8' })
  const found = run(tool.read)
  if (found.status === 0) return keyOf(found.stdout)
  if (!tool.saysAbsent(found)) return undefined
  run(tool.store, tool.storeInput(randomBytes(32).toString('hex')))
  // what the keyring really holds now counts
  return keyOf(run(tool.read).stdout)
}

function keyOf(text: string | null): Buffer | undefined {
  const key = Buffer.from(text?.trim() ?? '', 'hex')
  return key.length === 32 ? key : undefined
}

function hasSessionBus(): boolean {
  const { DBUS_SESSION_BUS_ADDRESS: bus, XDG_RUNTIME_DIR: runtimeFolder } = process.env
  return Boolean(bus || (runtimeFolder && existsSync(join(runtimeFolder, 'bus'))))
}
