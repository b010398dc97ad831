/*
 * Pins the limits that the assistant's schemas set on a provider address, on credentials and on a
 * completion request, and the way a health check's time survives JSON. Cases sit at the edges of
 * each limit, and many compare the exact message, so a changed wording or order of checks shows up
 * here.
 */
import { describe, expect, test } from 'vitest'
import {
  aiCompletionRequestSchema,
  aiCredentialsSchema,
  aiHealthStatusSchema,
  localhostUrlSchema,
} from './assistant.ts'
import { firstBreach } from './first-breach.ts'

const FOREIGN_HOST = 'URL must be localhost or 127.0.0.1 only'

test.each([
  ['http://localhost:11434/v1', undefined],
  ['HTTP://LOCALHOST/', undefined],
  ['other://LocalHost:1', undefined],
  ['https://127.0.0.1', undefined],
  ['http://127.0.0.2', FOREIGN_HOST],
  ['http://[::1]:80', FOREIGN_HOST],
  ['http://localhost.example.com', FOREIGN_HOST],
  ['http://localhost@example.com', FOREIGN_HOST],
  ['http://example.com/#localhost', FOREIGN_HOST],
  ['localhost', 'Invalid URL'],
])('provider address %j', (address, breach) => {
  expect(firstBreach(localhostUrlSchema, address)).toBe(breach)
})

describe('credentials', () => {
  const credentials = { enabled: true, baseUrl: 'http://localhost', apiKey: '', model: 'm' }

  // A key of blanks alone counts as no key. Length is judged after trimming: " 12345678\n" has 10
  // characters and is kept as 8.
  test.each([
    ['', ''],
    [' \t ', ''],
    [' 12345678\n', '12345678'],
    ['x'.repeat(500), 'x'.repeat(500)],
  ])('take the key %j as %j', (apiKey, taken) => {
    const once = aiCredentialsSchema.parse({ ...credentials, apiKey })
    expect(once.apiKey).toBe(taken)
    // Parsing what was already parsed must change nothing.
    expect(aiCredentialsSchema.parse(once)).toEqual(once)
  })

  // One failed check does not stop the next: "12\t34" is both too short, at 5 characters, and
  // holds a tab. The key of 8 letters and 493 blanks has 501 characters and fails, because the
  // upper limit is applied before trimming.
  test.each([
    [{ apiKey: '1234567' }, ['API key must be at least 8 characters when provided']],
    [{ apiKey: '1234\t5678' }, ['API key must not contain control characters']],
    [
      { apiKey: '12\t34' },
      ['API key must be at least 8 characters when provided', 'API key must not contain control characters'],
    ],
    [{ apiKey: `${'x'.repeat(8)}${' '.repeat(493)}` }, [expect.any(String)]],
    [{ model: 'a\tb' }, ['Model name must not contain control characters']],
    [{ model: 'a\u007f' }, ['Model name must not contain control characters']],
    [{ model: 'نموذج 😀' }, undefined],
  ])('with %j', (change, messages) => {
    const { error } = aiCredentialsSchema.safeParse({ ...credentials, ...change })
    // Without an error the optional chain gives undefined, which is what an accepted case expects.
    expect(error?.issues.map(issue => issue.message)).toEqual(messages)
  })
})

describe('completion request', () => {
  const request = (lengths: number[], options = {}) => ({
    messages: lengths.map(length => ({ role: 'user', content: 'x'.repeat(length) })),
    ...options,
  })

  // Two messages of 5000 just reach the total of 10,000; one more character breaks it. With 5001
  // and 5000 the single message is reported ahead of the total. A tab in the model name passes
  // here, unlike in the credentials.
  test.each([
    [request([5000, 5000], { model: 'a\tb', temperature: 2, maxTokens: 4000 }), undefined],
    [request([5000, 5000, 1]), 'messages: Total message content must not exceed 10000 characters'],
    [request([5001, 5000]), expect.stringMatching(/^messages: 0: content: /)],
    [request([0]), expect.stringMatching(/^messages: 0: content: /)],
    [request([]), expect.stringMatching(/^messages: /)],
    [request([1], { temperature: 2.1 }), expect.stringMatching(/^temperature: /)],
    [request([1], { maxTokens: 4001 }), expect.stringMatching(/^maxTokens: /)],
  ])('case %#', (input, breach) => expect(firstBreach(aiCompletionRequestSchema, input)).toEqual(breach))
})

test('the time of a health check is a date on both sides of the transport', () => {
  const status = { status: 'healthy', message: 'ok', lastChecked: new Date('2026-03-01T09:30:00.123Z') }
  expect(aiHealthStatusSchema.parse(status)).toEqual(status)
  // JSON turns the date into ISO text with its milliseconds, and parsing makes an equal date of it
  // again.
  expect(aiHealthStatusSchema.parse(JSON.parse(JSON.stringify(status)))).toEqual(status)
  expect(firstBreach(aiHealthStatusSchema, { ...status, lastChecked: 'today' })).toMatch(/^lastChecked: /)
  // A number is not taken as a time, though a Date could be made from it.
  expect(firstBreach(aiHealthStatusSchema, { ...status, lastChecked: 0 })).toMatch(/^lastChecked: /)
})
