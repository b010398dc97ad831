import { rm, statfs } from 'node:fs/promises'
import { dirname, join } from 'node:path'
import type { DatabaseSync } from 'node:sqlite'
import type { UpdateClient, UpdateFeed, UpdateNotice } from '../desktop-host.ts'
import { lockFolder, shareFolder } from '../instance-lock.ts'
import { removeOtherRuntimes } from '../ports/lasting-runtime.ts'
import type { System } from '../system.ts'
import { download, readText } from './download.ts'
import { type PublishedBuild, readFeedManifest } from './feed-manifest.ts'
import { addVersion, isNewer, newerVersion, removeOtherVersions } from './installed-versions.ts'

export interface RunningBuild {
  /** The folder of the running version. */
  readonly application: string
  readonly version: string
}

/** The archive, three times as much unpacked, and as much again for the shop's own data. */
const ROOM_PER_ARCHIVE = 8

/** Brings newer builds from the feed into the installation; the next start runs them. */
export function createUpdateClient(
  { platform }: Pick<System, 'platform'>,
  { application, version: running }: RunningBuild,
  { address, publicKey }: UpdateFeed,
  onNotice: (notice: UpdateNotice) => void,
): UpdateClient {
  const versions = dirname(application)
  let inUse: DatabaseSync | undefined

  /** Keeps other tills of this installation from removing it. Where this fails, nobody may write to the folder. */
  function keepThisVersion(): void {
    try {
      if (!inUse) inUse = shareFolder(application)
    } catch {}
  }

  async function install(build: PublishedBuild): Promise<string> {
    const archive = join(versions, 'download.zip')
    let shown = 0
    function onProgress(percent: number): void {
      // a notice for each of thousands of pieces would be of no use to anybody
      if (percent < shown + 1) return
      shown = Math.round(percent)
      onNotice({ kind: 'progress', percent: shown })
    }
    try {
      await removeOtherVersions(versions, running)
      await removeOtherRuntimes(versions)
      const { bavail, bsize } = await statfs(versions)
      if (bavail * bsize < build.size * ROOM_PER_ARCHIVE)
        throw new Error('The disk has no room for an update')
      await download(`${address}/${build.archive}`, build, archive, onProgress)
      await addVersion(versions, build.version, archive)
    } finally {
      // with retries, which need `recursive`: a virus scanner may still be reading it
      await rm(archive, { force: true, recursive: true, maxRetries: 3 })
    }
    return build.version
  }

  async function bringIn(build: PublishedBuild): Promise<void> {
    try {
      // another till of this installation may be at it, or just have finished
      const lock = lockFolder(versions, 0)
      if (!lock) return onNotice({ kind: 'none' })
      try {
        const version = newerVersion(versions, running) ?? (await install(build))
        onNotice({ kind: 'downloaded', version })
      } finally {
        lock.close()
      }
    } catch (reason) {
      onNotice({ kind: 'failed', reason })
    }
  }

  return {
    async check() {
      onNotice({ kind: 'checking' })
      keepThisVersion()
      const newer = newerVersion(versions, running)
      if (newer) return onNotice({ kind: 'downloaded', version: newer })
      const system = platform === 'win32' ? 'win-x64' : 'linux-x64'
      const build = readFeedManifest(await readText(`${address}/latest.yml`), publicKey, system)
      if (!isNewer(build.version, running)) return onNotice({ kind: 'none' })
      onNotice({ kind: 'found', version: build.version })
      void bringIn(build)
    },
  }
}
