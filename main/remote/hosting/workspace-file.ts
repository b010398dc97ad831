import { existsSync, readFileSync } from 'node:fs'
import { join } from 'node:path'
import { z } from 'zod'
import { isoNow, replaceFile } from '#main/runtime/index.ts'
import { validateCloudUrl } from './workspace-address.ts'

const savedSchema = z.object({ url: z.string() })

const pathIn = (userDataFolder: string): string => join(userDataFolder, 'cloud-workspace.json')

/** Where the shop has moved to. Fails when the file can't be read: the local shop must not go on beside the hosted one. */
export function savedCloudUrl(userDataFolder: string): string | undefined {
  const path = pathIn(userDataFolder)
  if (!existsSync(path)) return undefined
  return validateCloudUrl(savedSchema.parse(JSON.parse(readFileSync(path, 'utf8'))).url)
}

export const saveCloudUrl = (userDataFolder: string, url: string, transferId: string): void =>
  replaceFile(pathIn(userDataFolder), JSON.stringify({ url, migratedAt: isoNow(), transferId }))
