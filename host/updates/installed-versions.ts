import { existsSync, readdirSync } from 'node:fs'
import { rm, writeFile } from 'node:fs/promises'
import { join } from 'node:path'
import { INSTALLED_MARKER } from '../folders.ts'
import { unpack } from './unpack.ts'

// An installation keeps each version in a folder of its own. Its launcher starts the newest one that holds the marker
// file, which is written last and deleted first: a crash leaves the old version or the new one.

export const isNewer = (version: string, than: string): boolean =>
  version.localeCompare(than, 'en', { numeric: true }) > 0

export const newestVersion = (versions: string): string | undefined =>
  readdirSync(versions)
    .filter(name => existsSync(join(versions, name, INSTALLED_MARKER)))
    .reduce<string | undefined>(
      (newest, name) => (newest && isNewer(newest, name) ? newest : name),
      undefined,
    )

export async function addVersion(versions: string, version: string, archive: string): Promise<void> {
  const folder = join(versions, version)
  await removeVersion(folder)
  const inArchive = `KOLVENPOS/versions/${version}/`
  await unpack(archive, name => {
    const inner = name.startsWith(inArchive) && name.slice(inArchive.length)
    return inner && inner !== INSTALLED_MARKER ? join(folder, inner) : undefined
  })
  await writeFile(join(folder, INSTALLED_MARKER), '{}', { flush: true })
}

/** Every version but these goes. One that another till still runs can't be deleted on Windows, and waits. */
export async function removeOtherVersions(versions: string, kept: readonly string[]): Promise<void> {
  for (const name of readdirSync(versions))
    if (/^\d/.test(name) && !kept.includes(name))
      await removeVersion(join(versions, name)).catch(() => undefined)
}

async function removeVersion(folder: string): Promise<void> {
  await rm(join(folder, INSTALLED_MARKER), { force: true })
  await rm(folder, { recursive: true, force: true, maxRetries: 3 })
}
