import { once } from 'node:events'
import { createServer, type IncomingHttpHeaders, type ServerResponse } from 'node:http'
import type { AddressInfo } from 'node:net'
import { json } from 'node:stream/consumers'
import { afterAll, beforeEach, expect, test } from 'vitest'
import { getDiagnostics } from '#main/runtime/index.ts'
import { testClock } from '#main/testing/test-clock.ts'
import { openTestShop } from '#main/testing/test-shop.ts'

const apiKey = 'sk-0123456789'
const question = { messages: [{ role: 'user', content: 'What sells best?' }] }
const completion = {
  id: 'chat-1',
  model: 'small-2027',
  choices: [{ index: 0, message: { role: 'assistant', content: 'Tea.' }, finish_reason: 'stop' }],
  usage: { prompt_tokens: 12, completion_tokens: 3, total_tokens: 15 },
}

type Reply = (response: ServerResponse) => unknown
const answer =
  (body: unknown, status = 200): Reply =>
  response =>
    response.writeHead(status).end(typeof body === 'string' ? body : JSON.stringify(body))
const failure = (status: number, message: string) => answer({ error: { message } }, status)

let reply: Reply
const requests: { url: string | undefined; headers: IncomingHttpHeaders; body: unknown }[] = []
const provider = createServer(async (request, response) => {
  requests.push({ url: request.url, headers: request.headers, body: await json(request) })
  reply(response)
})
await once(provider.listen(0, '127.0.0.1'), 'listening')
const { port } = provider.address() as AddressInfo // it listens on a port, not on a pipe
afterAll(() => {
  provider.closeAllConnections()
  provider.close()
})

const { request } = await openTestShop()
const config = { enabled: true, baseUrl: `http://127.0.0.1:${port}/v1`, apiKey, model: 'small' }
beforeEach(async () => {
  reply = answer(completion)
  requests.length = 0
  await request('ai:update-config', config)
})

/** How often the last request has logged an error of the assistant. */
function loggedErrors(): number {
  const entries = getDiagnostics()
  const start = entries.findIndex(({ message }) => message === 'Operation started')
  return entries.slice(0, start).filter(({ scope, level }) => scope === 'ai' && level === 'error').length
}

test('a question is answered with the settings of the moment', async () => {
  expect(await request('ai:complete', question)).toEqual({
    content: 'Tea.',
    model: 'small-2027',
    finishReason: 'stop',
    usage: { promptTokens: 12, completionTokens: 3, totalTokens: 15 },
  })
  const baseUrl = `http://till:password@127.0.0.1:${port}/v1/`
  await request('ai:update-config', { ...config, model: 'large', baseUrl })
  await request('ai:complete', { ...question, temperature: 0, maxTokens: 5 })
  await request('ai:complete', { ...question, model: 'other' })
  expect(await request('ai:check-health')).toEqual({
    status: 'healthy',
    message: 'OmniRoute connection successful',
    latency: expect.any(Number),
    lastChecked: expect.any(Date),
  })

  expect(requests.map(({ body }) => body)).toEqual([
    { ...question, model: 'small', temperature: 0.7, max_tokens: 1000 },
    { ...question, model: 'large', temperature: 0, max_tokens: 5 },
    { ...question, model: 'other', temperature: 0.7, max_tokens: 1000 },
    { model: 'large', messages: [{ role: 'user', content: 'ping' }], max_tokens: 1 },
  ])
  for (const { url, headers } of requests)
    expect([url, headers.authorization]).toEqual(['/v1/chat/completions', `Bearer ${apiKey}`])
})

test('an answer may lack all but its choice, and never holds the API key', async () => {
  const usage = { promptTokens: 0, completionTokens: 0, totalTokens: 0 }
  reply = answer({ choices: [{ message: { content: null } }] })
  expect(await request('ai:complete', question)).toEqual({
    content: '',
    model: 'small',
    finishReason: null,
    usage,
  })
  // the same key, as JSON may also spell it
  reply = answer(`{"choices":[{"message":{"content":"\\u0073${apiKey.slice(1)} is your key"}}]}`)
  expect(await request('ai:complete', question)).toMatchObject({ content: '*** is your key' })
})

const KEY_REFUSED = 'Authentication failed: Invalid API key'
const MODEL_UNKNOWN = 'Model "small" not found or invalid'
const UNKNOWN = 'Unknown AI request error'
test.each<[what: string, reply: Reply, refusal: string, status: string, message: string]>([
  ['status 401', failure(401, `No such key: ${apiKey}`), KEY_REFUSED, 'auth_error', KEY_REFUSED],
  ['status 403', answer('', 403), KEY_REFUSED, 'auth_error', KEY_REFUSED],
  ['status 404', answer('<html>', 404), MODEL_UNKNOWN, 'unhealthy', '404 Not Found'],
  ['a bad model', failure(400, 'Which model?'), MODEL_UNKNOWN, 'unhealthy', '400 Which model?'],
  ['a failure', failure(500, `Lost ${apiKey} at 4013`), UNKNOWN, 'unhealthy', '500 Lost *** at 4013'],
  ['another page', answer('<html>'), UNKNOWN, 'unhealthy', 'The answer is no chat completion.'],
  ['a flood', answer(' '.repeat(2_000_000)), UNKNOWN, 'unhealthy', 'The answer is too long.'],
  ['a hang-up', response => response.destroy(), UNKNOWN, 'unhealthy', 'other side closed'],
  [
    'a redirect',
    response => response.writeHead(307, { Location: '/elsewhere' }).end(),
    UNKNOWN,
    'unhealthy',
    'unexpected redirect',
  ],
  [
    'no choice',
    answer({ ...completion, choices: [] }),
    'No completion returned from AI provider',
    'healthy',
    'OmniRoute connection successful',
  ],
])('%s', async (_, misbehave, refusal, status, message) => {
  reply = misbehave
  await expect(request('ai:complete', question)).rejects.toMatchObject({
    code: 'VALIDATION_FAILED',
    message: refusal,
  })
  expect(loggedErrors()).toBe(1)
  expect(await request('ai:check-health')).toMatchObject({ status, message })
  expect(loggedErrors()).toBe(status === 'unhealthy' ? 1 : 0)
  expect(requests).toHaveLength(2)
  expect(JSON.stringify(getDiagnostics())).not.toContain(apiKey)
})

test.each<[string, Reply]>([
  ['no answer', () => {}],
  ['half an answer', response => response.writeHead(200).write('{"choices":')],
])('%s counts as a timeout after 30 seconds', async (_, misbehave) => {
  using clock = testClock()
  for (const [channel, payload] of [['ai:complete', question], ['ai:check-health']] as const) {
    const arrived = Promise.withResolvers<void>()
    reply = response => {
      misbehave(response)
      arrived.resolve()
    }
    const outcome = request(channel, payload).catch((refusal: unknown) => refusal)
    await arrived.promise
    await clock.advance(30_000)
    expect(await outcome).toMatchObject(
      channel === 'ai:complete'
        ? { code: 'VALIDATION_FAILED', message: 'Request timed out' }
        : { status: 'unhealthy', message: 'Request timeout after 30000 ms' },
    )
  }
})

test.each([
  [{ enabled: false }, 'AI is not enabled in settings', 'not_configured'],
  [{ apiKey: '' }, 'AI client not configured (missing API key)', 'not_configured'],
  // nobody listens there, and its number is no status 401
  [
    { baseUrl: 'http://localhost:4011' },
    'Cannot connect to OmniRoute. Ensure it is running.',
    'network_error',
  ],
])('with %j nothing is asked', async (change, message, status) => {
  await request('ai:update-config', { ...config, ...change })
  await expect(request('ai:complete', question)).rejects.toMatchObject({ code: 'VALIDATION_FAILED', message })
  expect(await request('ai:check-health')).toMatchObject({ status, message })
  expect(requests).toEqual([])
})
