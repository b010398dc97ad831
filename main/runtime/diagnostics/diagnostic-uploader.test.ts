import { createServer, type IncomingHttpHeaders, type Server } from 'node:http'
import type { AddressInfo } from 'node:net'
import { json } from 'node:stream/consumers'
import { afterEach, beforeEach, expect, test } from 'vitest'
import { temporaryFolder } from '#main/testing/temporary-folder.ts'
import { testClock } from '#main/testing/test-clock.ts'
import { DiagnosticStore } from './diagnostic-store.ts'
import { type DiagnosticDestination, DiagnosticUploader } from './diagnostic-uploader.ts'

interface Answer {
  readonly status?: number
  readonly location?: string
  readonly accepted: readonly string[]
}

const running = new AbortController().signal
let server: Server
let destination: DiagnosticDestination | undefined
let store: DiagnosticStore
const requests: { url: string | undefined; headers: IncomingHttpHeaders; ids: string[] }[] = []
const acceptAll = async (ids: string[]): Promise<Answer> => ({ accepted: ids })
let answerTo = acceptAll

beforeEach(async () => {
  store = new DiagnosticStore(temporaryFolder(), undefined, undefined, () => 'desktop:1:2')
  requests.length = 0
  answerTo = acceptAll
  server = createServer(async (request, response) => {
    // safe cast: only the uploader posts here
    const { events } = (await json(request)) as { events: { eventId: string }[] }
    const ids = events.map(({ eventId }) => eventId)
    requests.push({ url: request.url, headers: request.headers, ids })
    const { status = 200, location, accepted } = await answerTo(ids)
    response.writeHead(status, location ? { location } : {}).end(JSON.stringify({ accepted }))
  })
  await new Promise<void>(resolve => server.listen(0, '127.0.0.1', resolve))
  const { port } = server.address() as AddressInfo // it listens on a port, not on a pipe
  destination = { url: `http://127.0.0.1:${port}/in`, headers: { 'X-Device-Key': 'k' }, scope: 'desktop:1:2' }
})
afterEach(() => {
  server.close()
})

const queue = (count: number, from = 0) => {
  for (let n = from; n < from + count; n++) {
    const entry = {
      timestamp: '2026-01-01T00:00:00.000Z',
      level: 'warn',
      scope: 's',
      message: 'm',
      eventId: `${n}`,
    } as const
    store.append(entry, JSON.stringify(entry))
  }
}
const waiting = () => store.readPending().map(({ eventId }) => eventId)

test('a flush sends four batches at most, and keeps what was written meanwhile', async () => {
  queue(150)
  answerTo = async ids => {
    if (requests.length === 1) queue(1, 150)
    return { accepted: ids }
  }
  const uploader = new DiagnosticUploader(store, () => destination)
  await uploader.flush(running)
  expect(requests.map(({ ids }) => ids.length)).toEqual([30, 30, 30, 30])
  expect(requests[0]).toMatchObject({
    url: '/in',
    headers: { 'x-device-key': 'k', 'content-type': 'application/json' },
  })
  expect(waiting()).toEqual(Array.from({ length: 31 }, (_, n) => `${120 + n}`))
})

test('after a failure it backs off, twice as long each time, up to half an hour', async () => {
  queue(2)
  answerTo = async () => ({ accepted: ['0'] })
  const uploader = new DiagnosticUploader(store, () => destination)
  using clock = testClock()
  for (const seconds of [60, 120, 240, 480, 960, 1800, 1800]) {
    requests.length = 0
    await uploader.flush(running)
    await clock.advance(seconds * 1000 - 1)
    await uploader.flush(running)
    expect(requests).toHaveLength(1)
    await clock.advance(5000)
  }
  expect(waiting()).toEqual(['0', '1'])
  answerTo = acceptAll
  await uploader.flush(running)
  expect(waiting()).toEqual([])
  queue(1)
  await uploader.flush(running)
  expect(waiting()).toEqual([])
})

test.each<[string, Answer]>([
  ['an error', { status: 500, accepted: ['0'] }],
  ['a redirect', { status: 307, location: '/elsewhere', accepted: ['0'] }],
])('%s leaves the queue as it is, and the device key goes nowhere else', async (_name, answer) => {
  queue(1)
  answerTo = async () => answer
  await new DiagnosticUploader(store, () => destination).flush(running)
  expect(requests.map(({ url }) => url)).toEqual(['/in'])
  expect(waiting()).toEqual(['0'])
})

test('without a destination nothing is sent, and an abort leaves what was not answered in the queue', async () => {
  queue(31)
  const given = destination
  destination = undefined
  const uploader = new DiagnosticUploader(store, () => destination)
  await uploader.flush(running)
  expect(requests).toHaveLength(0)
  destination = given
  const stopping = new AbortController()
  answerTo = async ids => {
    if (requests.length === 2) stopping.abort()
    return { accepted: ids }
  }
  await uploader.flush(stopping.signal)
  expect(waiting()).toEqual(['30'])
})
