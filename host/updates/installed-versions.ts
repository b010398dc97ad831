import { existsSync, readdirSync } from 'node:fs'
import { rm, writeFile } from 'node:fs/promises'
import { join } from 'node:path'
import { INSTALLED_MARKER } from '../folders.ts'
import { lockFolder } from '../instance-lock.ts'
import { unpack } from './unpack.ts'

// An installation keeps each version in a folder of its own. Its launcher starts the newest one that holds the marker
// file, which is written last and deleted first: a crash leaves the old version or the new one.

export const isNewer = (version: string, than: string): boolean =>
  version.localeCompare(than, 'en', { numeric: true }) > 0

/** The folders of versions, whole or not. Any other, such as a copy that somebody made, is left alone. */
const versionsIn = (versions: string): string[] =>
  readdirSync(versions).filter(name => /^\d+\.\d+\.\d+$/.test(name))

/** The newest version that is whole, if it is newer than the one that runs. */
export const newerVersion = (versions: string, running: string): string | undefined =>
  versionsIn(versions)
    .filter(name => isNewer(name, running) && existsSync(join(versions, name, INSTALLED_MARKER)))
    .sort((a, b) => (isNewer(a, b) ? -1 : 1))[0]

export async function addVersion(versions: string, version: string, archive: string): Promise<void> {
  const folder = join(versions, version)
  await removeVersion(folder)
  const inArchive = `KOLVENPOS/versions/${version}/`
  try {
    await unpack(archive, name => {
      const inner = name.startsWith(inArchive) && name.slice(inArchive.length)
      return inner && inner !== INSTALLED_MARKER ? join(folder, inner) : undefined
    })
    await writeFile(join(folder, INSTALLED_MARKER), '{}', { flush: true })
  } catch (failure) {
    // a disk that this has filled must not stay full: the shop's sales go there too
    await removeVersion(folder)
    throw failure
  }
}

/** What can't be deleted now, such as a file that a virus scanner holds, goes with the next update. */
export async function removeOtherVersions(versions: string, running: string): Promise<void> {
  for (const name of versionsIn(versions))
    if (name !== running) await removeUnused(join(versions, name)).catch(() => undefined)
}

/** Another till of this installation may still run the version: it shares the folder (see `update-client.ts`). */
async function removeUnused(folder: string): Promise<void> {
  const lock = lockFolder(folder, 0)
  if (!lock) return
  lock.close()
  await removeVersion(folder)
}

async function removeVersion(folder: string): Promise<void> {
  await rm(join(folder, INSTALLED_MARKER), { force: true })
  await rm(folder, { recursive: true, force: true, maxRetries: 3 })
}
