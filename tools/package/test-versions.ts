import { execFileSync } from 'node:child_process'
import { generateKeyPairSync } from 'node:crypto'
import { cpSync, mkdirSync, writeFileSync } from 'node:fs'
import { join } from 'node:path'
import { temporaryFolder } from '#main/testing/temporary-folder.ts'
import { archive } from './archive.ts'
import { signatureBy, writeFeed } from './feed.ts'

export const newKey = () =>
  generateKeyPairSync('ed25519').privateKey.export({ format: 'pem', type: 'pkcs8' }).toString()
export const KEY = newKey()

/** Shops unpack their archive on the desktop or among their documents. */
export function folderWithSpaces(): string {
  const folder = join(temporaryFolder(), 'محل القهوة (1)')
  mkdirSync(folder)
  return folder
}

/** The launcher, and a version that only says which one it is. */
export function install(folder: string, version: string): void {
  const target = join(folder, 'versions', version)
  mkdirSync(target, { recursive: true })
  cpSync(join(import.meta.dirname, 'launcher', 'KOLVENPOS'), join(folder, 'KOLVENPOS'))
  writeFileSync(join(target, 'node'), `#!/bin/sh\n[ -f "$1" ] && echo ${version} "$2" $NODE_OPTIONS\n`, {
    mode: 0o755,
  })
  writeFileSync(join(target, 'package.json'), '{}')
  mkdirSync(join(target, 'dist', 'service'), { recursive: true })
  writeFileSync(join(target, 'dist', 'service', 'start.js'), '')
  writeFileSync(join(target, 'installed.json'), '{}')
}

export const launch = (folder: string): string =>
  String(
    execFileSync(join(folder, 'KOLVENPOS'), ['a b'], {
      env: { ...process.env, NODE_OPTIONS: 'of another program' },
    }),
  ).trim()

/** A feed's folder that offers such a version, with the files that `fill` adds to it. */
export async function publish(
  version: string,
  signature = signatureBy(KEY),
  fill: (folder: string) => void = () => {},
): Promise<string> {
  const [feed, build] = [temporaryFolder(), temporaryFolder()]
  install(build, version)
  fill(join(build, 'versions', version))
  const file = join(feed, `KOLVENPOS-${version}-linux-x64.zip`)
  await archive(build, file)
  await writeFeed(version, [file], signature)
  return feed
}
