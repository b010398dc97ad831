/*
 * Tests when a choice of track restarts the process and when a hosted shop refuses it. The
 * requests to end the process are read from device.ended.
 */
import { mkdirSync, rmSync, writeFileSync } from 'node:fs'
import { expect, test, vi } from 'vitest'
import { createAccessServices } from '#main/access/index.ts'
import { openDatabase } from '#main/runtime/index.ts'
import { employ } from '#main/testing/test-staff.ts'
import { TestDevice } from './test-device.ts'

/** Advances past the restart delay. */
async function waitForRestart(choose: () => Promise<unknown>): Promise<void> {
  // Only the timeouts are faked, so dates and other asynchronous work go on as usual.
  vi.useFakeTimers({ toFake: ['setTimeout', 'clearTimeout'] })
  try {
    await choose()
    vi.advanceTimersByTime(600)
  } finally {
    vi.useRealTimers()
  }
}

test('several choices lead to one restart, into the last one', async () => {
  const device = new TestDevice()
  const first = await device.start()
  await waitForRestart(async () => {
    await first.choose('cafe')
    // One millisecond short of the delay nothing has happened yet. The next choice cancels this
    // timer, and the 600 ms in waitForRestart then fire only the new one.
    vi.advanceTimersByTime(599)
    expect(device.ended).toEqual([])
    await first.choose('retail')
  })
  expect(device.ended).toEqual(['relaunch'])

  const retail = await device.start()
  expect(await retail.track()).toBe('retail')
  await waitForRestart(async () => {
    await retail.choose('cafe')
    // Choosing the open track cancels the restart into the café and clears the recorded choice.
    expect(await retail.choose('retail')).toEqual({ track: 'retail', restarting: false })
  })
  expect(device.ended).toEqual(['relaunch'])
  expect(await (await device.start()).track()).toBe('retail')
})

test('a hosted shop changes only to a track where somebody can sign in', async () => {
  const device = new TestDevice()
  const first = await device.start({ cloudMode: true })
  const refusal = { code: 'VALIDATION_FAILED', message: expect.stringContaining('no administrator') }
  await expect(first.choose('cafe')).rejects.toMatchObject(refusal)
  mkdirSync(device.file('cafe'))
  // A file that can't be read as a database counts as one without an administrator.
  writeFileSync(device.file('cafe', 'brisk-counter.db'), 'no database')
  await expect(first.choose('cafe')).rejects.toMatchObject(refusal)
  rmSync(device.file('cafe'), { recursive: true })

  const equipped = await device.start({ cloudMode: true, canCreateAdministrator: true })
  expect(await equipped.track()).toBeNull()
  await waitForRestart(() => equipped.choose('cafe'))
  expect(device.ended).toEqual(['quit'])

  const cafe = await device.start({ cloudMode: true, canCreateAdministrator: true })
  // Seeding the system access alone creates no administrator, so the store is refused the way back
  // until one is employed below.
  createAccessServices(cafe.db).bootstrap.seedSystemAccess()
  await cafe.choose('retail')
  const retail = await device.start({ cloudMode: true })
  await expect(retail.choose('cafe')).rejects.toMatchObject(refusal)

  const cafeDatabase = openDatabase(device.file('cafe', 'brisk-counter.db'))
  await employ(cafeDatabase, { owner: 'administrator' })
  cafeDatabase.close()
  expect(await retail.choose('cafe')).toEqual({ track: 'cafe', restarting: true })
})
