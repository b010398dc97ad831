/*
 * Makes a release: a zip for each system, and the feed that lists them. It runs from top to
 * bottom, and each step needs the one before: the key is checked, a stale build renewed, the
 * output folder emptied, then each installation is composed, zipped and removed, and at last the
 * feed describes the finished archives.
 */
import { mkdirSync, readFileSync, rmSync } from 'node:fs'
import { join } from 'node:path'
import { UPDATE_PUBLIC_KEY } from '#common/deployment.ts'
import { buildWhenStale } from './build.ts'
import { archive } from './package/archive.ts'
import { composeBuild, launcherOf } from './package/compose-build.ts'
import { publicHalf, signatureBy, writeFeed } from './package/feed.ts'
import { type BuildSystem, windowsRuntime } from './package/runtime.ts'
import { signProgram } from './package/sign-program.ts'
import { root } from './root.ts'

const SYSTEMS: readonly BuildSystem[] = ['linux-x64', 'win-x64']

/** The private key is read before anything is built: a build that it doesn't fit could never be updated. */
function findSigner(): (text: string) => string {
  const file = process.env.KOLVEN_UPDATE_KEY
  // A missing key only brings a warning, and packing goes on; a key that doesn't fit ends the run
  // below.
  if (!file) {
    console.error(
      'KOLVEN_UPDATE_KEY names no private key: the feed stays unsigned, and no shop takes an update from it.',
    )
    return () => ''
  }
  const privateKey = readFileSync(file, 'utf8')
  const publicKey = publicHalf(privateKey)
  if (publicKey === UPDATE_PUBLIC_KEY) return signatureBy(privateKey)
  console.error(`UPDATE_PUBLIC_KEY in common/deployment.ts must be the other half of ${file}:\n${publicKey}`)
  process.exit(1)
}

const signer = findSigner()
await buildWhenStale()
const { version } = JSON.parse(readFileSync(join(root, 'package.json'), 'utf8'))
// the launcher and the feed know no other kind, such as "1.2.0-beta"
if (!/^\d+\.\d+\.\d+$/.test(version)) throw new Error(`Version ${version} must be three numbers`)
const folder = join(root, 'packages')
// Archives of earlier runs go too, so the folder holds this version alone. `force` lets the first
// run pass, when there is no folder yet.
rmSync(folder, { recursive: true, force: true })
const archives: string[] = []
for (const system of SYSTEMS) {
  console.error(`Packing version ${version} for ${system} …`)
  const installation = join(folder, system)
  mkdirSync(installation, { recursive: true })
  composeBuild(installation, { system, version })
  // The launcher must be signed before `archive` runs, which packs the file as it lies on the
  // disk. Without a certificate the build goes on unsigned.
  if (system === 'win-x64' && !signProgram(join(installation, launcherOf(system))))
    console.error(
      'KOLVEN_SIGNING_CERTIFICATE names no certificate: Windows warns of KOLVENPOS.exe at its first start.',
    )
  const file = join(folder, `KOLVENPOS-${version}-${system}.zip`)
  await archive(installation, file)
  rmSync(installation, { recursive: true })
  archives.push(file)
}
await writeFeed(version, archives, signer)
const runtime = windowsRuntime()
console.error(`The Windows build runs Node.js ${runtime.version}, whose node.exe has the SHA-256
  ${runtime.sha256}
  Compare it with the line "win-x64/node.exe" of ${runtime.list}`)
console.error(`Done: see ${folder}`)
