import { expect, test } from 'vitest'
import { redactSecrets } from './redact-secrets.ts'

const UUID = '6f1c0f3e-3a52-4f0f-9d0e-0a1b2c3d4e5f'
const HEX = 'a1'.repeat(32)
const JWT = 'eyJhbGciOiJI.eyJzdWIi.sig-nature_1'

test.each([
  ['Operation completed', 'Operation completed'],
  ['', ''],
  [undefined, undefined],
  ['-----BEGIN EC PRIVATE KEY-----\nMHcC\n-----END EC PRIVATE KEY----- after', '[REDACTED PEM] after'],
  ['cut short: -----BEGIN CERTIFICATE REQUEST-----\nMIIB', 'cut short: [REDACTED PEM]'],
  ['-----BEGIN CERTIFICATE-----', '-----BEGIN CERTIFICATE-----'],
  ['{"user":"a","password":"p, q}","n":1}', '{"user":"a","password":[REDACTED],"n":1}'],
  ["newPassword: 'a b' api_key=k1&x=2", 'newPassword: [REDACTED] api_key=[REDACTED]&x=2'],
  [`got ${JWT}, sorry`, 'got [REDACTED JWT], sorry'],
  ['x-eyJab.only', 'x-eyJab.only'],
  ['mail a.b+c@shop.example.sa now', 'mail [REDACTED EMAIL] now'],
  ['call +966512345678 or 0512345678', 'call [REDACTED PHONE] or [REDACTED PHONE]'],
  ['call +966 51 234 5678', 'call +966 51 234 5678'],
  ['open C:\\Users\\Abu Ali\\till\\a.db', 'open C:\\Users\\[USER]\\till\\a.db'],
  ['GET https://a.example/b?c=d&token=e failed', 'GET https://a.example/b?[REDACTED] failed'],
  ['see http://a.example/b#part', 'see http://a.example/b?[REDACTED]'],
  [`sale ${UUID}`, `sale ${UUID}`],
  [`hash ${HEX}`, 'hash [REDACTED BLOB]'],
  ['Authorization: Bearer abcdefgh, next', 'Authorization: [REDACTED], next'],
  ['{"clientSecret":"a,b}c","x":"y"}', '{"clientSecret":"[REDACTED]","x":"y"}'],
  ['production_csid=TUlJ==', 'production_csid=[REDACTED]'],
  ['private key = abc', 'private key = [REDACTED]'],
  ['sent Basic dXNlcjpwYXNz then Bearer a.b-c~d_e', 'sent Basic [REDACTED] then Bearer [REDACTED]'],
])('%j becomes %j', (text, clean) => expect(redactSecrets(text)).toBe(clean))

test('a long hostile text is redacted in linear time', () => {
  const start = process.threadCpuUsage() // unlike the clock, a busy machine doesn't lengthen it
  for (const piece of ['a-', 'eyJ-', 'http://', 'otp', 'private ', 'token="', 'a@', '-----BEGIN PRIVATE KEY'])
    redactSecrets(`eyJ ${piece.repeat(200_000 / piece.length)}!`)
  expect(process.threadCpuUsage(start).user / 1000).toBeLessThan(2000) // about 50 ms; any rule gone quadratic takes minutes
})
