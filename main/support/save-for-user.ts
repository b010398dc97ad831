import { existsSync } from 'node:fs'
import { join } from 'node:path'
import type { HostFolders } from '#host/desktop-host.ts'
import { attempt, replaceFile } from '#main/runtime/index.ts'

/** Saves a file in the first writable folder, trying the easiest to find first; returns its path. */
export async function saveForUser(folders: HostFolders, name: string, content: string): Promise<string> {
  const save = (folder: string): string => {
    const path = join(folder, name)
    replaceFile(path, content)
    return path
  }
  for (const place of ['desktop', 'documents'] as const) {
    const folder = await folders[place]()
    const path = existsSync(folder) && attempt('support:export', () => save(folder))
    if (path) return path
  }
  return save(folders.temporary)
}
