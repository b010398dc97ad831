/*
 * Builds the assistant's settings service from the database and the path of installation.key, by
 * default in .data under the working directory.
 */
import { join } from 'node:path'
import type { Db } from '#main/runtime/index.ts'
import { AssistantSettingsService } from './assistant-settings-service.ts'

interface AssistantOptions {
  /** Holds the installation's secret. */
  readonly userDataFolder?: string
}

export type AssistantServices = ReturnType<typeof createAssistantServices>

export const createAssistantServices = (db: Db, { userDataFolder = '.data' }: AssistantOptions) => ({
  settings: new AssistantSettingsService(db, join(userDataFolder, 'installation.key')),
})
