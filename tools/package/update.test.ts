import { execFileSync } from 'node:child_process'
import { generateKeyPairSync } from 'node:crypto'
import { cpSync, mkdirSync, readdirSync, rmSync, writeFileSync } from 'node:fs'
import { join } from 'node:path'
import { expect, test } from 'vitest'
import type { UpdateNotice } from '#host/desktop-host.ts'
import { thisSystem } from '#host/this-system.ts'
import { createUpdateClient } from '#host/updates/update-client.ts'
import { temporaryFolder } from '#main/testing/temporary-folder.ts'
import { archive } from './archive.ts'
import { publicHalf, signatureBy, writeFeed } from './feed.ts'
import { startTestFeed, TAMPERING } from './test-feed.ts'

const newKey = () =>
  generateKeyPairSync('ed25519').privateKey.export({ format: 'pem', type: 'pkcs8' }).toString()
const KEY = newKey()

/** The launcher, and a version that only says which one it is. */
function install(folder: string, version: string): void {
  const target = join(folder, 'versions', version)
  mkdirSync(target, { recursive: true })
  cpSync(join(import.meta.dirname, 'launcher', 'KOLVENPOS'), join(folder, 'KOLVENPOS'))
  writeFileSync(join(target, 'node'), `#!/bin/sh\necho ${version} "$2"\n`, { mode: 0o755 })
  writeFileSync(join(target, 'installed.json'), '{}')
}
const launch = (folder: string) => String(execFileSync(join(folder, 'KOLVENPOS'), ['a b'])).trim()

async function publish(version: string, signature = signatureBy(KEY)): Promise<string> {
  const [feed, build] = [temporaryFolder(), temporaryFolder()]
  install(build, version)
  const file = join(feed, `KOLVENPOS-${version}-linux-x64.zip`)
  await archive(build, file)
  await writeFeed(version, [file], signature)
  return feed
}

/** One check of an installation of version 1.9.0, to its end. */
async function check(shop: string, address: string, publicKey = publicHalf(KEY)) {
  const notices: UpdateNotice[] = []
  const running = { application: join(shop, 'versions', '1.9.0'), version: '1.9.0' }
  const client = createUpdateClient(thisSystem, running, { address, publicKey }, notice => {
    notices.push(notice)
  })
  await client.check()
  await expect.poll(() => notices.at(-1)?.kind).toMatch(/none|downloaded|failed/)
  return notices
}

function newShop(): string {
  const shop = temporaryFolder()
  install(shop, '1.8.0')
  install(shop, '1.9.0')
  return shop
}

test('a newer version is brought in, the next start runs it, and older ones go', async () => {
  const shop = newShop()
  await using feed = await startTestFeed(await publish('1.10.0'))
  expect(await check(shop, feed.address)).toEqual([
    { kind: 'checking' },
    { kind: 'found', version: '1.10.0' },
    { kind: 'progress', percent: 100 },
    { kind: 'downloaded', version: '1.10.0' },
  ])
  expect(launch(shop)).toBe('1.10.0 a b')
  expect(readdirSync(join(shop, 'versions')).filter(name => /^\d/.test(name))).toEqual(['1.10.0', '1.9.0'])

  // the old version may still run, and hears that the new one is there
  expect((await check(shop, feed.address)).at(-1)).toEqual({ kind: 'downloaded', version: '1.10.0' })
})

test.each(Object.entries(TAMPERING))('%s is refused, and the old version runs on', async (_, tamper) => {
  const shop = newShop()
  await using feed = await startTestFeed(await publish('1.10.0'))
  feed.tamperWith(tamper)
  const outcome = await check(shop, feed.address).then(
    notices => notices.at(-1)?.kind,
    () => 'failed',
  )
  expect(outcome).toBe('failed')
  expect(launch(shop)).toBe('1.9.0 a b')

  // nothing of it is in the way of the next attempt
  feed.tamperWith((_, content) => content)
  await check(shop, feed.address)
  expect(launch(shop)).toBe('1.10.0 a b')
})

test.each([
  ['signed by another key', signatureBy(newKey()), publicHalf(KEY), 'signature'],
  ['unsigned', () => '', publicHalf(KEY), 'signature'],
  ['signed, for a build without a key,', signatureBy(KEY), '', 'no key'],
])('a feed %s is refused', async (_, signature, publicKey, reason) => {
  await using feed = await startTestFeed(await publish('1.10.0', signature))
  await expect(check(newShop(), feed.address, publicKey)).rejects.toThrow(reason)
})

test.each(['1.9.0', '1.8.5'])('version %s is not newer, and nothing changes', async version => {
  const shop = newShop()
  await using feed = await startTestFeed(await publish(version))
  expect(await check(shop, feed.address)).toEqual([{ kind: 'checking' }, { kind: 'none' }])
  expect(launch(shop)).toBe('1.9.0 a b')
})

test('a version that a crash left unfinished is not started, and brought in anew', async () => {
  const shop = newShop()
  install(shop, '1.10.0')
  rmSync(join(shop, 'versions', '1.10.0', 'installed.json'))
  expect(launch(shop)).toBe('1.9.0 a b')
  await using feed = await startTestFeed(await publish('1.10.0'))
  await check(shop, feed.address)
  expect(launch(shop)).toBe('1.10.0 a b')
})
