/*
 * Runs update checks on temporary installations and judges them by the notices sent, the version
 * folders left and what the launcher then starts. newShop lays out the installation, publish
 * writes the feed's folder that startTestFeed serves, and startTill joins the two in an update
 * client. A till's check gathers notices until one of them ends the attempt, or rejects when the
 * client does. `await using` closes the feed when its test ends.
 */
import { createWriteStream, readdirSync, readFileSync, rmSync, writeFileSync } from 'node:fs'
import { join } from 'node:path'
import { pipeline } from 'node:stream/promises'
import { expect, test } from 'vitest'
import { ZipFile } from 'yazl'
import type { UpdateNotice } from '#host/desktop-host.ts'
import { thisSystem } from '#host/this-system.ts'
import { createUpdateClient } from '#host/updates/update-client.ts'
import { publicHalf, signatureBy, writeFeed } from './feed.ts'
import { startTestFeed, TAMPERING } from './test-feed.ts'
import { folderWithSpaces, install, KEY, launch, newKey, publish } from './test-versions.ts'

/** A till of an installation. */
function startTill(shop: string, version: string, address: string, publicKey = publicHalf(KEY)) {
  // Every check of this till empties and returns this same array, so a result has to be read
  // before the next check.
  const notices: UpdateNotice[] = []
  const running = { application: join(shop, 'versions', version), version }
  const client = createUpdateClient(thisSystem, running, { address, publicKey }, notice => {
    notices.push(notice)
  })
  return {
    /** One check, to its end. */
    async check() {
      notices.length = 0
      await client.check()
      // An end notice kept from an earlier check would satisfy this poll at once, which is why the
      // array is emptied first.
      await expect.poll(() => notices.at(-1)?.kind).toMatch(/none|downloaded|failed/)
      return notices
    },
  }
}
const check = (shop: string, address: string, publicKey?: string) =>
  startTill(shop, '1.9.0', address, publicKey).check()

function newShop(): string {
  const shop = folderWithSpaces()
  install(shop, '1.8.0')
  install(shop, '1.9.0')
  // Its name is no version: versionsOf leaves it out, and the launcher has to pass over it to
  // start 1.9.0.
  install(shop, 'old copy')
  return shop
}
const versionsOf = (shop: string) => readdirSync(join(shop, 'versions')).filter(name => /^\d/.test(name))

// As text 1.10.0 sorts before 1.9.0, so this passes only if versions are compared number by
// number.
test('a newer version is brought in, the next start runs it, and older ones go', async () => {
  const shop = newShop()
  await using feed = await startTestFeed(await publish('1.10.0'))
  expect(await check(shop, feed.address)).toEqual([
    { kind: 'checking' },
    { kind: 'found', version: '1.10.0' },
    { kind: 'progress', percent: 100 },
    { kind: 'downloaded', version: '1.10.0' },
  ])
  // The fake node prints its version, its second argument and NODE_OPTIONS. The exact text shows
  // that "a b" arrived as one argument and that the caller's NODE_OPTIONS did not arrive.
  expect(launch(shop)).toBe('1.10.0 a b')
  expect(versionsOf(shop)).toEqual(['1.10.0', '1.9.0'])

  // the old version may still run, and hears that the new one is there
  expect((await check(shop, feed.address)).at(-1)).toEqual({ kind: 'downloaded', version: '1.10.0' })
})

test('two tills of one installation take nothing from each other', async () => {
  const shop = newShop()
  await using feed = await startTestFeed(await publish('1.10.0'))
  const older = startTill(shop, '1.8.0', feed.address)
  // The feed offers 1.10.0, yet this check ends with 1.9.0, which is already installed and newer
  // than the till's own 1.8.0.
  expect((await older.check()).at(-1)).toEqual({ kind: 'downloaded', version: '1.9.0' })
  await check(shop, feed.address)
  // Here 1.8.0 stays, unlike in the test above, where no till ran it.
  expect(versionsOf(shop)).toEqual(['1.10.0', '1.8.0', '1.9.0'])
  expect((await older.check()).at(-1)).toEqual({ kind: 'downloaded', version: '1.10.0' })
})

test('a version that another till brings in while the feed is read is taken as it is', async () => {
  const shop = newShop()
  await using feed = await startTestFeed(await publish('1.10.0'))
  feed.tamperWith((_, content) => {
    install(shop, '1.10.0')
    return content
  })
  // There is no progress notice, because the version is in place before a download begins.
  expect(await check(shop, feed.address)).toEqual([
    { kind: 'checking' },
    { kind: 'found', version: '1.10.0' },
    { kind: 'downloaded', version: '1.10.0' },
  ])
})

test.each(Object.entries(TAMPERING))('%s is refused, and the old version runs on', async (_, tamper) => {
  const shop = newShop()
  await using feed = await startTestFeed(await publish('1.10.0'))
  feed.tamperWith(tamper)
  // A spoiled feed may reject the check and a spoiled build may end in a notice; both count as
  // failed.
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

// Each row holds a name, the function that signs the feed, the public key the client is given and
// a part of the expected error.
test.each([
  ['signed by another key', signatureBy(newKey()), publicHalf(KEY), 'signature'],
  ['unsigned', () => '', publicHalf(KEY), 'signature'],
  [
    'that goes on after its signature',
    (text: string) => `${signatureBy(KEY)(text)}\n`,
    publicHalf(KEY),
    'signature',
  ],
  ['signed, for a build without a key,', signatureBy(KEY), '', 'no key'],
])('a feed %s is refused', async (_, signature, publicKey, reason) => {
  await using feed = await startTestFeed(await publish('1.10.0', signature))
  await expect(check(newShop(), feed.address, publicKey)).rejects.toThrow(reason)
})

// 1.8.5 is newer than the installed 1.8.0 but older than the running 1.9.0, which is the one that
// counts.
test.each(['1.9.0', '1.8.5'])('version %s is not newer, and nothing changes', async version => {
  const shop = newShop()
  await using feed = await startTestFeed(await publish(version))
  expect(await check(shop, feed.address)).toEqual([{ kind: 'checking' }, { kind: 'none' }])
  expect(launch(shop)).toBe('1.9.0 a b')
})

test('a build for which the disk has no room is not downloaded, and what a crash left behind makes room', async () => {
  const shop = newShop()
  const folder = await publish('1.10.0', () => '')
  const manifest = join(folder, 'latest.yml')
  const text = readFileSync(manifest, 'utf8').replace(/size: \d+/, `size: ${10 ** 15}`)
  // The changed text needs its own signature, or the check would stop at the signature and never
  // reach the size.
  writeFileSync(manifest, text + signatureBy(KEY)(text))
  await using feed = await startTestFeed(folder)
  install(shop, '1.10.0')
  // Without installed.json the folder looks like an installation that was cut short, so it isn't
  // taken for a finished 1.10.0.
  rmSync(join(shop, 'versions', '1.10.0', 'installed.json'))
  expect((await check(shop, feed.address)).at(-1)).toMatchObject({
    kind: 'failed',
    reason: { message: expect.stringContaining('no room') },
  })
  expect(versionsOf(shop)).toEqual(['1.9.0'])
})

test('a build that fails to unpack leaves nothing on the disk', async () => {
  const shop = newShop()
  const folder = await publish('1.10.0')
  const zip = new ZipFile()
  // the second needs a folder where the first is a file
  for (const name of ['node', 'node/inner'])
    zip.addBuffer(Buffer.from(name), `KOLVENPOS/versions/1.10.0/${name}`)
  zip.end()
  const file = join(folder, 'KOLVENPOS-1.10.0-linux-x64.zip')
  await pipeline(zip.outputStream, createWriteStream(file))
  // The feed is written again for the replaced archive, so that the attempt gets as far as
  // unpacking it.
  await writeFeed('1.10.0', [file], signatureBy(KEY))
  await using feed = await startTestFeed(folder)
  expect((await check(shop, feed.address)).at(-1)?.kind).toBe('failed')
  expect(versionsOf(shop)).toEqual(['1.9.0'])
  // versionsOf shows only names that begin with a digit, so a forgotten download needs a look at
  // the whole folder.
  expect(readdirSync(join(shop, 'versions'))).not.toContain('download.zip')
})
