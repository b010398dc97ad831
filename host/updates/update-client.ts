import { rm } from 'node:fs/promises'
import { dirname, join } from 'node:path'
import type { UpdateClient, UpdateFeed, UpdateNotice } from '../desktop-host.ts'
import { lockFolder } from '../instance-lock.ts'
import type { System } from '../system.ts'
import { download, readText } from './download.ts'
import { type PublishedBuild, readFeedManifest } from './feed-manifest.ts'
import { addVersion, isNewer, newestVersion, removeOtherVersions } from './installed-versions.ts'

export interface RunningBuild {
  /** The folder of the running version. */
  readonly application: string
  readonly version: string
}

/** Brings newer builds from the feed into the installation; the next start runs them. */
export function createUpdateClient(
  { platform }: Pick<System, 'platform'>,
  { application, version: running }: RunningBuild,
  { address, publicKey }: UpdateFeed,
  tell: (notice: UpdateNotice) => void,
): UpdateClient {
  const versions = dirname(application)

  async function install(build: PublishedBuild): Promise<void> {
    const archive = join(versions, 'download.zip')
    let shown = 0
    function onProgress(percent: number): void {
      // a notice for each of thousands of pieces would be of no use to anybody
      if (percent < shown + 1) return
      shown = Math.round(percent)
      tell({ kind: 'progress', percent: shown })
    }
    try {
      await download(`${address}/${build.archive}`, build, archive, onProgress)
      await addVersion(versions, build.version, archive)
    } finally {
      await rm(archive, { force: true })
    }
    await removeOtherVersions(versions, [running, build.version])
  }

  async function bringIn(build: PublishedBuild): Promise<void> {
    try {
      // another till of this installation may be at it
      const lock = lockFolder(versions, 0)
      if (!lock) return tell({ kind: 'none' })
      try {
        await install(build)
      } finally {
        lock.close()
      }
      tell({ kind: 'downloaded', version: build.version })
    } catch (reason) {
      tell({ kind: 'failed', reason })
    }
  }

  return {
    async check() {
      tell({ kind: 'checking' })
      const newest = newestVersion(versions)
      if (newest && isNewer(newest, running)) return tell({ kind: 'downloaded', version: newest })
      const system = platform === 'win32' ? 'win-x64' : 'linux-x64'
      const build = readFeedManifest(await readText(`${address}/latest.yml`), publicKey, system)
      if (!isNewer(build.version, running)) return tell({ kind: 'none' })
      tell({ kind: 'found', version: build.version })
      void bringIn(build)
    },
  }
}
