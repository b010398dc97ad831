import { mkdirSync, readFileSync, rmSync } from 'node:fs'
import { join } from 'node:path'
import jsqr from 'jsqr'
import { PNG } from 'pngjs'
import { expect, test } from 'vitest'
import { failureMessages } from '#contract/messages/failure-messages.ts'
import { phoneMessages } from '#contract/messages/phone-messages.ts'
import { getDiagnostics } from '#main/runtime/index.ts'
import { expectPrivate } from '#main/testing/expect-private.ts'
import { testClock } from '#main/testing/test-clock.ts'
import { keyring, lockedKeyring } from '#main/testing/test-keyring.ts'
import { testPhoneServer } from './test-phone-server.ts'

const PAIR = '/api/pos/sync/pair'
const ALERTS = '/api/pos/sync/alerts'

const inArabic = (digits: string) => digits.replace(/\d/g, digit => '٠١٢٣٤٥٦٧٨٩'[Number(digit)] ?? '')

test('a phone pairs with six digits, once, and finds the port open after the next start', async () => {
  using clock = testClock()
  await using shop = testPhoneServer()
  await shop.server.startIfPaired()
  expect(await shop.request('pos-sync:get-status')).toMatchObject({ isRunning: false, activeCode: null })

  const { code, baseUrl, token } = await shop.request('pos-sync:generate-code')
  expect(code).toMatch(/^[1-9]\d{5}$/)
  const typed = inArabic(`${code.slice(0, 3)} ${code.slice(3)}`)
  const phone = shop.phone()
  expect(await phone.send('POST', PAIR, { code: typed })).toEqual([200, { token, baseUrl, label: 'ORBIPOS' }])
  expect(await phone.send('POST', PAIR, { code })).toEqual([401, { error: 'USED' }])
  const second = await shop.request('pos-sync:generate-code')
  await clock.advance(10 * 60_000 + 1)
  expect(await phone.send('POST', PAIR, { code: second.code })).toEqual([401, { error: 'EXPIRED' }])
  for (const body of ['', 'rubbish', 'null', { code: ' ' }, { code: [[]] }])
    expect(await phone.send('POST', PAIR, body)).toEqual([
      400,
      { error: 'VALIDATION', message: 'code required' },
    ])

  await shop.server.stop()
  await using restarted = testPhoneServer({ folder: shop.folder })
  await restarted.server.startIfPaired()
  expect(await restarted.phone(token).send('GET', ALERTS)).toMatchObject([200, {}])
  const log = getDiagnostics()
    .map(({ message }) => message)
    .join('\n')
  for (const secret of [token, code, second.code]) expect(log).not.toContain(secret)
})

test('a phone pairs with the QR code, and counts as paired once it has shown its token', async () => {
  await using shop = testPhoneServer()
  const qr = await shop.request('pos-sync:get-qr')
  const { data, width, height } = PNG.sync.read(Buffer.from(qr.dataUrl.split(',')[1] ?? '', 'base64'))
  expect(width).toBe(280)
  const scanned = jsqr.default(new Uint8ClampedArray(data), width, height)?.data ?? ''
  expect(scanned).toBe(qr.payload)
  const { token, ...rest } = JSON.parse(scanned)
  expect(rest).toEqual({ v: 1, baseUrl: qr.baseUrl, label: 'ORBIPOS' })
  const { code, createdAt, expiresAt } = qr
  expect(await shop.request('pos-sync:get-status')).toMatchObject({
    isRunning: true,
    tokenExists: true,
    activeCode: { code, createdAt, expiresAt },
  })
  expect((await shop.request('pos-sync:get-qr')).code).toBe(code)

  expect(await shop.phone().send('POST', PAIR, { token })).toMatchObject([200, { token }])
  expect(shop.server.store.hasPairedDevice()).toBe(false)
  expect(await shop.phone(token).send('GET', ALERTS)).toMatchObject([200, {}])
  expect(shop.server.store.hasPairedDevice()).toBe(true)
})

test('a rotation locks the paired phones out, also after a restart', async () => {
  await using shop = testPhoneServer()
  const { token, code } = await shop.request('pos-sync:generate-code')
  expect(await shop.phone(token).send('GET', ALERTS)).toMatchObject([200, {}])

  const blocked = join(shop.folder, 'pos-sync.json.tmp')
  mkdirSync(blocked) // the file can't be written
  for (const channel of ['rotate-token', 'generate-code', 'set-demo', 'rotate-pos-codes'] as const)
    await expect(shop.request(`pos-sync:${channel}`, true)).rejects.toThrow(
      phoneMessages.phonePairingNotSaved.en,
    )
  expect(await shop.phone().send('POST', PAIR, { code })).toMatchObject([500, { error: 'INTERNAL' }])
  expect(await shop.phone(token).send('GET', ALERTS)).toMatchObject([200, { shop: 'live' }])
  rmSync(blocked, { recursive: true })

  const rotated = await shop.request('pos-sync:rotate-token')
  const expectLockedOut = async ({ phone }: typeof shop) => {
    expect(await phone(token).send('GET', ALERTS)).toMatchObject([401, {}])
    expect(await phone().send('POST', PAIR, { code })).toEqual([401, { error: 'INVALID' }])
    expect(await phone().send('POST', PAIR, { token })).toEqual([401, { error: 'INVALID' }])
    expect(await phone(rotated.token).send('GET', ALERTS)).toMatchObject([200, {}])
  }
  await expectLockedOut(shop)
  await shop.server.stop()
  await using restarted = testPhoneServer({ folder: shop.folder })
  await restarted.server.startIfPaired()
  await expectLockedOut(restarted)
})

test('whoever guesses retires the code, then has to wait', async () => {
  using clock = testClock()
  await using shop = testPhoneServer()
  const { code } = await shop.request('pos-sync:generate-code')
  const guess = () => shop.phone().send('POST', PAIR, { code: code === '123456' ? '123457' : '123456' })
  for (let tries = 1; tries <= 10; tries++) {
    expect((await shop.request('pos-sync:get-status')).activeCode?.code).toBe(code)
    expect(await guess()).toEqual([401, { error: 'INVALID' }])
  }
  expect((await shop.request('pos-sync:get-status')).activeCode).toBeNull()
  const tooMany = [429, { error: 'TOO_MANY_TRIES' }]
  expect(await guess()).toEqual(tooMany)
  expect(await shop.phone().send('POST', '/api/pos/sync/pos/verify', { code })).toEqual(tooMany)

  await clock.advance(15 * 60_000)
  const fresh = await shop.request('pos-sync:generate-code')
  const longest = JSON.stringify({ code: fresh.code }).padEnd(4096)
  expect(await shop.phone().send('POST', PAIR, `${longest} `)).toEqual([413, { error: 'BODY_TOO_LARGE' }])
  expect(await shop.phone().send('POST', PAIR, longest)).toMatchObject([200, {}])
})

test('a keyring that is locked at the start neither replaces the token nor cuts the phone off for long', async () => {
  using clock = testClock()
  const storage = { ...keyring }
  await using shop = testPhoneServer({ secureStorage: storage })
  const { token } = await shop.request('pos-sync:generate-code')
  await shop.phone(token).send('GET', ALERTS)
  const file = join(shop.folder, 'pos-sync.json')
  const stored = readFileSync(file)
  await shop.server.stop()

  await using restarted = testPhoneServer({
    folder: shop.folder,
    secureStorage: storage,
    alwaysOn: true,
  })
  for (const [isAvailable, reason] of [
    [lockedKeyring.isAvailable, failureMessages.masterKeyUnreadable],
    [() => false, phoneMessages.phonePairingUnreadable],
  ] as const) {
    storage.isAvailable = isAvailable
    await restarted.server.startIfPaired()
    expect(getDiagnostics()[0]?.message).toMatch('Failed to start POS sync: ')
    expect(restarted.server.isRunning).toBe(false)
    for (const channel of ['get-status', 'generate-code', 'get-qr', 'rotate-token', 'set-demo'] as const)
      await expect(restarted.request(`pos-sync:${channel}`)).rejects.toThrow(reason.en)
  }
  expect(readFileSync(file)).toEqual(stored)

  storage.isAvailable = keyring.isAvailable
  await clock.advance(60_000)
  await expect.poll(() => restarted.server.isRunning).toBe(true)
  expect(await restarted.phone(token).send('GET', ALERTS)).toMatchObject([200, {}])
  expectPrivate(file)
})

test('staff who may only read the settings can pair a phone and change nothing else', async () => {
  await using shop = testPhoneServer({ permissions: ['settings.read'] })
  for (const channel of ['get-status', 'generate-code', 'get-qr'] as const)
    expect(await shop.request(`pos-sync:${channel}`)).toMatchObject({ baseUrl: shop.server.baseUrl })
  for (const channel of ['rotate-token', 'set-demo', 'get-pos-codes', 'rotate-pos-codes'] as const)
    await expect(shop.request(`pos-sync:${channel}`)).rejects.toMatchObject({ code: 'AUTH_FORBIDDEN' })
})
