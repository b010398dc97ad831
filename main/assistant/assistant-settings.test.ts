import { createDecipheriv, createHash } from 'node:crypto'
import { existsSync, readFileSync, rmSync } from 'node:fs'
import { join } from 'node:path'
import { afterEach, expect, test, vi } from 'vitest'
import { SettingsRepository } from '#main/runtime/index.ts'
import { expectPrivate } from '#main/testing/expect-private.ts'
import { temporaryFolder } from '#main/testing/temporary-folder.ts'
import { openTestShop } from '#main/testing/test-shop.ts'

afterEach(() => vi.unstubAllEnvs())

const apiKey = 'sk-مفتاح-0123456789'
const config = { enabled: true, baseUrl: 'http://127.0.0.1:11434/v1', model: 'small' }

async function openShop() {
  vi.stubEnv('COMPUTERNAME', 'till-1')
  const userDataFolder = temporaryFolder()
  const shop = await openTestShop({ userDataFolder })
  return {
    ...shop,
    file: join(userDataFolder, 'installation.key'),
    storedKey: () => new SettingsRepository(shop.db).get('ai.apiKey') ?? '',
    storeKey: (text: string) =>
      shop.db.transaction(tx => new SettingsRepository(shop.db).set(tx, 'ai.apiKey', text)),
  }
}

test('the key of the assistant’s provider is stored encrypted and never shown', async () => {
  const { request, assistant, file, storedKey } = await openShop()
  const none = { apiKeyConfigured: false, apiKeyMasked: '' }
  expect(await request('ai:get-config')).toEqual({
    enabled: false,
    baseUrl: 'http://localhost:20128/v1',
    model: 'gpt-4o-mini',
    ...none,
  })
  await request('ai:update-config', { ...config, apiKey: '' })
  expect([storedKey(), existsSync(file)]).toEqual(['', false])

  const configured = { ...config, apiKeyConfigured: true, apiKeyMasked: '***' }
  expect(await request('ai:update-config', { ...config, apiKey })).toEqual(configured)
  expect(assistant.settings.getAiCredentials()).toEqual({ ...config, apiKey })
  const { items } = await request('audit:list', { category: 'settings' })
  expect(items[0]).toMatchObject({ entityId: 'ai', newValue: { enabled: true, model: 'small' } })

  // other builds read this form
  const installation = readFileSync(file, 'utf8')
  expect(installation).toMatch(/^.{20}-$/)
  expectPrivate(file)
  const key = createHash('sha256')
    .update(`${installation}till-1-${process.platform}-${process.arch}`)
    .digest()
  const [iv = '', encrypted = ''] = storedKey().split(':')
  const decipher = createDecipheriv('aes-256-cbc', key, Buffer.from(iv, 'hex'))
  expect(decipher.update(encrypted, 'hex', 'utf8') + decipher.final('utf8')).toBe(apiKey)

  expect(await request('ai:update-config', { ...config, apiKey: '' })).toEqual({ ...config, ...none })
  expect(readFileSync(file, 'utf8')).toBe(installation)
})

test('an API key that cannot be decrypted counts as missing', async () => {
  const { request, file, storedKey, storeKey } = await openShop()
  const isConfigured = async () => (await request('ai:get-config')).apiKeyConfigured
  await request('ai:update-config', { ...config, apiKey })
  const stored = storedKey()

  for (const damaged of [
    'plain',
    `${stored}:`,
    stored.slice(0, -2),
    `00${stored}`,
    `zz:${stored.split(':')[1]}`,
  ]) {
    storeKey(damaged)
    expect(await isConfigured(), damaged).toBe(false)
  }
  storeKey(stored)
  expect(await isConfigured()).toBe(true)

  // so many, because a wrong key passes the padding check now and then
  for (let machine = 0; machine < 1000; machine++) {
    vi.stubEnv('COMPUTERNAME', `other-${machine}`)
    expect(await isConfigured()).toBe(false)
  }
  vi.stubEnv('COMPUTERNAME', 'till-1')
  expect(await isConfigured()).toBe(true)
  rmSync(file)
  expect(await isConfigured()).toBe(false)
})
