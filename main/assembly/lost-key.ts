import { copyFile, mkdir, readdir, readFile } from 'node:fs/promises'
import { join, relative } from 'node:path'
import type { AuthenticatedUser } from '#contract/access.ts'
import { refusal } from '#contract/domain-error.ts'
import { failureMessages } from '#contract/messages/failure-messages.ts'
import type { LostConnection, SecretKeyTrouble } from '#contract/runtime.ts'
import type { DesktopHost } from '#host/desktop-host.ts'
import { recordChange } from '#main/access/index.ts'
import { fileRefusal } from '#main/documents/index.ts'
import { DEVICE_STATES_FOLDER } from '#main/einvoicing/index.ts'
import { connectionsWithToken } from '#main/online/index.ts'
import { getKeyFilePath, PAIRING_FILE } from '#main/remote/index.ts'
import { type Db, type Handler, handler, isoNow, isUnderMasterKey } from '#main/runtime/index.ts'

type KeyHost = Pick<DesktopHost, 'folders' | 'secureStorage'>

/** For a master key that the system no longer opens. Of the built-in roles, only the administrator may use them. */
export const lostKeyHandlers = (host: KeyHost, db: Db): readonly Handler[] => [
  handler('secret-key:trouble', 'permissions.assign', () => findTrouble(host)),
  handler('secret-key:renew', 'permissions.assign', (_, user) => renewKey(host, db, user)),
]

async function findTrouble({ folders, secureStorage }: KeyHost): Promise<SecretKeyTrouble | null> {
  const trouble = secureStorage.keyTrouble()
  if (!trouble) return null
  const secrets = await findSecrets(folders.userData)
  return { ...trouble, connections: [...new Set(secrets.map(({ connection }) => connection))] }
}

/** The services go on: what can't be decrypted counts as not connected, until the old key opens again. */
async function renewKey(host: KeyHost, db: Db, actor: AuthenticatedUser): Promise<void> {
  const { folders, secureStorage } = host
  if (!secureStorage.keyTrouble()?.isLasting) throw refusal(failureMessages.masterKeyMayOpen)
  await keepCopies(folders.userData)
  db.transaction(tx => {
    recordChange(tx, { actor, action: 'secret-key.renew', entity: 'SecretKey' })
    if (!secureStorage.renewKey()) throw refusal(failureMessages.masterKeyNotKept)
  })
}

interface SecretFile {
  readonly connection: LostConnection
  readonly path: string
}

/** The files that hold what the master key encrypted. */
async function findSecrets(userData: string): Promise<SecretFile[]> {
  const devices = join(userData, DEVICE_STATES_FOLDER)
  const names = (await readdir(devices).catch(() => [])).filter(name => name.endsWith('.enc'))
  const encrypted: readonly SecretFile[] = [
    ...names.map(name => ({ connection: 'eInvoicing' as const, path: join(devices, name) })),
    { connection: 'phones', path: join(userData, PAIRING_FILE) },
    { connection: 'centralServer', path: getKeyFilePath(userData) },
  ]
  const found = await Promise.all(encrypted.map(async file => ((await isEncrypted(file.path)) ? [file] : [])))
  const ordering = connectionsWithToken(userData).map(path => ({ connection: 'ordering' as const, path }))
  return [...found.flat(), ...ordering]
}

/** False for a file that isn't there. */
const isEncrypted = (path: string): Promise<boolean> => readFile(path).then(isUnderMasterKey, () => false)

/** A new connection overwrites its file, and the old key may open again one day. */
async function keepCopies(userData: string): Promise<void> {
  const folder = join(userData, `old-secrets-${isoNow().replaceAll(':', '-')}`)
  try {
    await mkdir(folder)
    for (const { path } of await findSecrets(userData))
      await copyFile(path, join(folder, relative(userData, path).replaceAll(/[^\w.-]+/g, '-')))
  } catch (failure) {
    throw fileRefusal(folder, failure)
  }
}
