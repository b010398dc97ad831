import { once } from 'node:events'
import { createServer, type RequestListener } from 'node:http'
import type { AddressInfo } from 'node:net'
import { expect, onTestFinished, test } from 'vitest'
import { testClock } from '#main/testing/test-clock.ts'
import { exchange } from './exchange.ts'

/** More than the system keeps on its way. */
const STRETCH = 16_000_000

async function sendLongBody(listener: RequestListener): Promise<unknown> {
  const server = createServer(listener).listen(0, '127.0.0.1')
  onTestFinished(() => {
    server.close()
    server.closeAllConnections()
  })
  await once(server, 'listening')
  const { port } = server.address() as AddressInfo
  const bodyInPieces = Array<Buffer>(5 * (STRETCH / 100_000)).fill(Buffer.alloc(100_000, ' '))
  const request = { method: 'POST', bodyInPieces, timeoutMs: 1000, longestAnswer: 100 } as const
  return exchange(`http://127.0.0.1:${port}`, request).then(
    ({ status }) => status,
    failure => failure.name,
  )
}

test('a long body may take its time on a slow line, but may not come to a halt', async () => {
  using clock = testClock()
  const slowly: RequestListener = async (request, response) => {
    let read = 0
    for await (const { length } of request) {
      read += length
      if (read < STRETCH) continue
      read = 0
      await clock.advance(900)
    }
    response.end()
  }
  expect(await sendLongBody(slowly)).toBe(200)

  let outcome: unknown
  void sendLongBody(() => {}).then(result => {
    outcome = result
  })
  await expect.poll(() => clock.advance(400).then(() => outcome)).toBe('TimeoutError')
})
