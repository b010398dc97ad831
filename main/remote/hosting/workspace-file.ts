import { existsSync, readFileSync } from 'node:fs'
import { join } from 'node:path'
import { z } from 'zod'
import { refusal } from '#contract/domain-error.ts'
import { hostingMessages } from '#contract/messages/hosting-messages.ts'
import { isoNow, replaceFile } from '#main/runtime/index.ts'
import { validateCloudUrl } from './workspace-address.ts'

const savedSchema = z.object({ url: z.string() })

const pathIn = (userDataFolder: string): string => join(userDataFolder, 'cloud-workspace.json')

/** Where the shop has moved to. Fails when the file can't be read: the local shop must not go on beside the hosted one. */
export function savedCloudUrl(userDataFolder: string): string | undefined {
  const path = pathIn(userDataFolder)
  if (!existsSync(path)) return undefined
  return validateCloudUrl(readAddress(path))
}

function readAddress(path: string): string {
  try {
    return savedSchema.parse(JSON.parse(readFileSync(path, 'utf8'))).url
  } catch (failure) {
    const damaged = refusal(hostingMessages.workspaceFileUnreadable, { detail: path })
    throw Object.assign(damaged, { cause: failure })
  }
}

export const saveCloudUrl = (userDataFolder: string, url: string, transferId: string): void =>
  replaceFile(pathIn(userDataFolder), JSON.stringify({ url, migratedAt: isoNow(), transferId }))
