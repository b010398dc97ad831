import { existsSync, readFileSync, rmSync } from 'node:fs'
import { join } from 'node:path'
import { z } from 'zod'
import { refusal } from '#contract/domain-error.ts'
import { hostingMessages } from '#contract/messages/hosting-messages.ts'
import type { HostFolders, SecureStorage } from '#host/desktop-host.ts'
import { fileRefusal } from '#main/documents/index.ts'
import { replaceFile } from '#main/runtime/index.ts'

/** The parts of the desktop host on which a move's files depend. */
export interface MovingHost {
  readonly folders: Pick<HostFolders, 'userData'>
  readonly secureStorage: SecureStorage
}

const plannedMoveSchema = z.object({
  /** Names the move and its snapshot. By it, the hosting knows a move that comes again. */
  transferId: z.string().regex(/^[\da-f]{32}$/),
  databasePath: z.string(),
  /** The shop's account code; null while it has none. */
  code: z.string().nullish(),
})
export type PlannedMove = z.infer<typeof plannedMoveSchema>

const pathIn = ({ folders }: MovingHost): string => join(folders.userData, 'cloud-migration.enc')

export const hasPendingCloudMigration = (host: MovingHost): boolean => existsSync(pathIn(host))

/** Check and write are one step without a pause, so of two requests only one plans a move. */
export function writePlannedMove(host: MovingHost, move: PlannedMove): void {
  refuseSecondMove(host)
  const path = pathIn(host)
  const content = host.secureStorage.encrypt(JSON.stringify(move))
  try {
    replaceFile(path, content)
  } catch (failure) {
    throw fileRefusal(path, failure)
  }
}

export function refuseSecondMove(host: MovingHost): void {
  if (hasPendingCloudMigration(host)) throw refusal(hostingMessages.moveUnderWay)
}

export function readPlannedMove(host: MovingHost): PlannedMove {
  const { secureStorage } = host
  const content = readFileSync(pathIn(host))
  let json: string
  try {
    json = secureStorage.decrypt(content)
  } catch (cause) {
    const isOpen = !secureStorage.keyTrouble() && secureStorage.isAvailable()
    const reason = isOpen
      ? refusal(hostingMessages.moveFileDamaged, { detail: pathIn(host) })
      : refusal(hostingMessages.storageLocked)
    throw Object.assign(reason, { cause })
  }
  return plannedMoveSchema.parse(JSON.parse(json))
}

export const removePlannedMove = (host: MovingHost): void => rmSync(pathIn(host), { force: true })
