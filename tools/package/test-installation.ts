import { execFileSync } from 'node:child_process'
import { readFileSync, writeFileSync } from 'node:fs'
import { join } from 'node:path'
import { findBrowser } from '#host/find-browser.ts'
import { temporaryFolder } from '#main/testing/temporary-folder.ts'
import { root } from '../root.ts'
import { archive } from './archive.ts'
import { composeBuild, launcherOf } from './compose-build.ts'
import { publicHalf, signatureBy, writeFeed } from './feed.ts'
import type { BuildSystem } from './runtime.ts'
import { startTestFeed } from './test-feed.ts'
import { folderWithSpaces, newKey } from './test-versions.ts'

/** Delivers version 1.0.0 to a shop and publishes 1.1.0, as it is done for real, with a feed on the loopback. */
export async function deliver(system: BuildSystem) {
  const privateKey = newKey()
  const published = temporaryFolder()
  const feed = await startTestFeed(published)
  const service = buildServiceFor({
    UPDATE_FEED_URL: feed.address,
    UPDATE_PUBLIC_KEY: publicHalf(privateKey),
  })
  const [shop, next] = [folderWithSpaces(), temporaryFolder()]
  composeBuild(shop, { system, version: '1.0.0', service })
  composeBuild(next, { system, version: '1.1.0', service })
  const file = join(published, `KOLVENPOS-1.1.0-${system}.zip`)
  await archive(next, file)
  await writeFeed('1.1.0', [file], signatureBy(privateKey))
  return { launcher: join(shop, launcherOf(system)), feed }
}

/** The service with other settings in its `common/deployment.ts`. */
function buildServiceFor(settings: Readonly<Record<string, string>>): string {
  let deployment = readFileSync(join(root, 'common', 'deployment.ts'), 'utf8')
  for (const [name, value] of Object.entries(settings))
    deployment = deployment.replace(new RegExp(`(?<=${name}: string = )'.*'`), JSON.stringify(value))
  const file = join(temporaryFolder(), 'deployment.ts')
  writeFileSync(file, deployment)
  const folder = temporaryFolder()
  execFileSync(process.execPath, [join(root, 'tools', 'build-service.ts'), folder, file])
  return folder
}

/** An installed build opens no debugging port. This browser does, so that a test can reach its page. */
export function browserWithPort(): string {
  const file = join(temporaryFolder(), 'browser')
  writeFileSync(file, `#!/bin/sh\nexec "${findBrowser()}" --remote-debugging-port=0 "$@"\n`, { mode: 0o755 })
  return file
}
