import { once } from 'node:events'
import { type AddressInfo, connect, createServer } from 'node:net'
import { text } from 'node:stream/consumers'
import { expect, test } from 'vitest'
import { textOf } from '#contract/messages/message.ts'
import { phoneMessages } from '#contract/messages/phone-messages.ts'
import type { OpenPort } from '#host/desktop-host.ts'
import { BackgroundJobs, getDiagnostics } from '#main/runtime/index.ts'
import { temporaryFolder } from '#main/testing/temporary-folder.ts'
import { testClock } from '#main/testing/test-clock.ts'
import { createPhoneServer } from './create-phone-server.ts'
import { echoing, openTestPort, screensOf, testPhoneServer } from './test-phone-server.ts'

const serverWith = (environment: Record<string, string>) =>
  createPhoneServer({
    live: echoing('live'),
    demo: echoing('demo'),
    jobs: new BackgroundJobs(),
    userDataFolder: temporaryFolder(),
    openPort: openTestPort,
    environment,
  })

test.each(['33x1', '0', '65536', '-1', ' '])('the port setting "%s" leaves the server off', async port => {
  const server = serverWith({ POS_SYNC_ENABLED: '1', POS_SYNC_PORT: port })
  await server.startIfPaired()
  const { en } = phoneMessages.phonePortSetting
  expect(getDiagnostics()[0]).toMatchObject({
    level: 'warn',
    scope: 'pos-sync',
    message: `Failed to start POS sync: AuthDomainError: ${en}`,
  })
  expect(server.isRunning).toBe(false)
  await expect(screensOf(server).request('pos-sync:generate-code')).rejects.toThrow(en)
})

test('a port that another program uses is tried again by the next pairing request', async () => {
  const other = createServer().listen(0, '0.0.0.0')
  await once(other, 'listening')
  const { port } = other.address() as AddressInfo
  const server = serverWith({ POS_SYNC_ENABLED: '1', POS_SYNC_PORT: String(port) })
  const { request } = screensOf(server)
  await server.startIfPaired()
  expect(getDiagnostics()[0]?.message).toMatch(/^Failed to start POS sync: .* uses port \d+/)
  expect(await request('pos-sync:get-status')).toMatchObject({ isRunning: false, port })
  const inUse = textOf(phoneMessages.phonePortInUse, String(port))
  await expect(request('pos-sync:generate-code')).rejects.toThrow(inUse)

  other.close()
  await once(other, 'close')
  expect(await request('pos-sync:generate-code')).toMatchObject({
    baseUrl: expect.stringContaining(`:${port}/`),
  })
  expect(await request('pos-sync:get-status')).toMatchObject({ isRunning: true, port })
  await server.stop()
})

test('a client that stalls is disconnected', async () => {
  await using shop = testPhoneServer({ patienceMs: 200 })
  await shop.server.ensureStarted()
  const POST = 'POST /api/pos/sync/pair HTTP/1.1\r\ncontent-length: 9\r\n'
  for (const sent of ['', POST, `${POST}\r\n{`]) {
    const client = connect(shop.server.port, '127.0.0.1')
    client.on('error', () => {}).resume() // it may be reset
    client.write(sent)
    await once(client, 'close')
  }
})

test.each(['GET /api/pos/sync/health HTTP/1.1', 'OPTIONS / HTTP/1.1', 'GET / HTTP/1.1\r\nexpect: all'])(
  'a client that sends requests ahead is disconnected: %j',
  async request => {
    await using shop = testPhoneServer()
    await shop.server.ensureStarted()
    const client = connect(shop.server.port, '127.0.0.1').on('error', () => {})
    const answers = text(client).catch(() => '')
    client.write(`${request}\r\n\r\n`.repeat(3))
    expect((await answers).match(/^HTTP/gm) ?? []).not.toHaveLength(3)
  },
)

test('the server stops at once, whoever is connected', async () => {
  await using shop = testPhoneServer()
  const { token } = await shop.request('pos-sync:generate-code')
  await shop.phone(token).send('GET', '/api/pos/sync/alerts') // stays connected
  const sending = connect(shop.server.port, '127.0.0.1').on('error', () => {})
  sending.write('POST /api/pos/sync/pair HTTP/1.1\r\ncontent-length: 9\r\nexpect: 100-continue\r\n\r\n')
  await once(sending, 'data') // the server waits for its body
  const start = performance.now()
  await shop.server.stop()
  expect(performance.now() - start).toBeLessThan(2000)
  expect(shop.server.isRunning).toBe(false)
  await shop.server.ensureStarted()
  expect(await shop.phone(token).send('GET', '/api/pos/sync/alerts')).toMatchObject([200, {}])
})

test('a port that the system closes is opened again', async () => {
  using clock = testClock()
  let open: OpenPort | undefined
  await using shop = testPhoneServer({
    alwaysOn: true,
    openPort: async (port, receive) => (open = await openTestPort(port, receive)),
  })
  await shop.server.startIfPaired()
  open?.close()
  await expect.poll(() => shop.server.isRunning).toBe(false)
  await clock.advance(60_000)
  await expect.poll(() => shop.server.isRunning).toBe(true)
})
