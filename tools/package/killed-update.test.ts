// The long run: KILLS=300 npx vitest run killed-update --testTimeout=0
import { randomBytes } from 'node:crypto'
import { readdirSync, readFileSync, rmSync, writeFileSync } from 'node:fs'
import { join } from 'node:path'
import { expect, test } from 'vitest'
import { runAndKill } from '#main/testing/run-and-kill.ts'
import { temporaryFolder } from '#main/testing/temporary-folder.ts'
import { publicHalf } from './feed.ts'
import { startTestFeed } from './test-feed.ts'
import { install, KEY, launch, publish } from './test-versions.ts'

const KILLS = Number(process.env.KILLS ?? 6)
const CHILD = join(import.meta.dirname, 'killed-update.child.ts')
/**
 * Random bytes hardly compress, so the archive holds about 40 × 200,000 bytes = 8 MB. That widens
 * the time in which a kill can land.
 */
const CONTENT = randomBytes(200_000)
const FILES = Array.from({ length: 40 }, (_, index) => `file-${index}`)

test('an update that is killed at any moment leaves the old version or all of the new one', async () => {
  const folder = await publish('1.10.0', undefined, version => {
    for (const name of FILES) writeFileSync(join(version, name), CONTENT)
  })
  await using feed = await startTestFeed(folder)
  const shop = temporaryFolder()
  install(shop, '1.9.0')
  const updateAndKill = (withinMs: number) => runAndKill(CHILD, withinMs, shop, feed.address, publicHalf(KEY))

  // The shop's folder is kept between the rounds, so an update also has to cope with what the kill
  // before it left behind.
  for (let kill = 0; kill < KILLS; kill++) {
    const heard = await updateAndKill(300)
    const started = launch(shop)
    // Once the child has reported the download, the new version must start. Without that report
    // either version may, as the kill can fall between the last write and the message.
    if (heard.includes('downloaded')) expect(started).toBe('1.10.0 a b')
    if (started === '1.9.0 a b') continue
    expect(started).toBe('1.10.0 a b')
    const version = join(shop, 'versions', '1.10.0')
    expect(readdirSync(version)).toEqual(expect.arrayContaining(['node', ...FILES]))
    for (const name of FILES) expect(readFileSync(join(version, name)).equals(CONTENT)).toBe(true)
    // Takes the shop back to 1.9.0, so that the next round has an update to install again.
    rmSync(version, { recursive: true })
  }
})
