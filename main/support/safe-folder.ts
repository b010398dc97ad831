import { existsSync } from 'node:fs'
import type { HostFolders } from '#host/desktop-host.ts'

/** Where the user finds a file most easily, of the folders that this machine really has. */
export function safeFolder(folders: HostFolders): string {
  for (const name of ['desktop', 'documents'] as const) {
    const folder = folders[name] // asking the system for it may take a while
    if (existsSync(folder)) return folder
  }
  return folders.temporary
}
