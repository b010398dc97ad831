/*
 * Feeds damaged and oversized input to the certificate, key, invoice and gateway code, and expects
 * a `Result` each time. `expectTypedErrors` runs many random rounds and watches the type of the
 * errors, the slowest round and the growth of memory. The last table instead measures single
 * inputs built to be expensive. An exception or a rejected promise isn't caught here, so it fails
 * the test.
 */
import { setImmediate } from 'node:timers/promises'
import { setFlagsFromString } from 'node:v8'
import { runInNewContext } from 'node:vm'
import { expect, test } from 'vitest'
import { onboardedClient } from '#main/testing/gateway/test-clients.ts'
import { startTestGateway } from '#main/testing/gateway/test-gateway.ts'
import { pick, type Random, randomNumbers } from '#main/testing/random-numbers.ts'
import { der, derSequence, derSet, derUtf8String } from './asn1/der-writer.ts'
import { pemDecode, pemEncode } from './asn1/pem.ts'
import { TAG } from './asn1/tags.ts'
import { toBase64 } from './base64.ts'
import { parseCertificate } from './certificates/parse-certificate.ts'
import { APIError, CertificateError, SigningError, ZATCAError } from './errors.ts'
import { issueProductionCSID } from './gateway/calls.ts'
import type { Invoice } from './invoice/invoice.ts'
import type { Result } from './result.ts'
import { computeInvoiceHash } from './signing/invoice-hash.ts'
import { signInvoiceHash } from './signing/invoice-signature.ts'
import { signInvoice } from './signing/sign-invoice.ts'
import { credentials, exampleInvoice, expected } from './test-examples.ts'
import { mutateBytes, mutateJson, mutateText } from './test-mutations.ts'
import { bytes } from './test-tools.ts'

// The flag must be set before the new context is made: the context gets its global `gc` from it,
// which this already running one lacks.
setFlagsFromString('--expose-gc')
const collectGarbage: () => void = runInNewContext('gc')

async function memoryInUse(): Promise<number> {
  collectGarbage()
  // buffers are given back only in the next turn of the event loop
  await setImmediate()
  // The second collection takes what became free only in that turn.
  collectGarbage()
  // `heapUsed` doesn't include the contents of buffers, so these are added.
  const { heapUsed, arrayBuffers } = process.memoryUsage()
  return heapUsed + arrayBuffers
}

/** Processor time, which other tests beside this one don't lengthen. */
async function timed<Value>(work: () => Value): Promise<[Awaited<Value>, number]> {
  // Given an earlier reading, `threadCpuUsage` returns the difference in microseconds: 1500 of
  // user and 500 of system time make 2 ms.
  const start = process.threadCpuUsage()
  const value = await work()
  const { user, system } = process.threadCpuUsage(start)
  return [value, (user + system) / 1000]
}

type Attempt = (random: Random) => Result<unknown> | Promise<Result<unknown>>

/** Every attempt succeeds or fails with the typed error, quickly, and together they leave nothing behind. */
async function expectTypedErrors(
  rounds: number,
  type: abstract new (...args: never[]) => ZATCAError,
  attempt: Attempt,
) {
  const random = randomNumbers(1447)
  let refused = 0
  let slowest = 0
  let warm = 0
  for (let round = 0; round < rounds; round++) {
    // Measured after a quarter of the rounds, so that caches filled while warming up don't count
    // as a leak. The number of rounds must be divisible by four, or this line is never reached and
    // `warm` stays 0.
    if (round === rounds / 4) warm = await memoryInUse()
    const [result, ms] = await timed(() => attempt(random))
    slowest = Math.max(slowest, ms)
    if (result.success) continue
    refused++
    expect(result.error, `round ${round}`).toBeInstanceOf(type)
  }
  // Guards against mutations that damage too little: of 4000 rounds more than 1000 must be
  // refused, or the check of the error type would prove little.
  expect(refused).toBeGreaterThan(rounds / 4)
  expect(slowest).toBeLessThan(1000)
  expect((await memoryInUse()) - warm).toBeLessThan(5_000_000)
}

/**
 * The token is Base64 within Base64: `atob` removes the outer layer and `Buffer.from` the inner
 * one.
 */
const certificate = Buffer.from(atob(credentials.certificate), 'base64')
const { invoiceHash } = expected.invoices.simplified
const TEXT_PIECES = ['=', '-', '-----', '\n', '\0', 'ع', 'MIIB', '-----BEGIN CERTIFICATE-----']

test('damaged certificates, in each of their forms', () =>
  expectTypedErrors(4000, CertificateError, random => {
    // The same damaged bytes are wrapped in four ways, so the damage gets past the outer decoding;
    // the fifth form damages the text itself.
    const damaged = mutateBytes(certificate, random)
    const pem = pemEncode('CERTIFICATE', damaged)
    const token = mutateText(credentials.certificate, TEXT_PIECES, random)
    return parseCertificate(
      pick(random, [toBase64(damaged), toBase64(toBase64(damaged)), pem, toBase64(pem), token]),
    )
  }))

test('damaged keys', () =>
  expectTypedErrors(2000, SigningError, random => {
    // Damage beneath an intact PEM frame reaches the reader of the key, while damaged text tests
    // the frame.
    const key = pemEncode('PRIVATE KEY', mutateBytes(pemDecode(credentials.privateKey), random))
    return signInvoiceHash(
      invoiceHash,
      pick(random, [key, mutateText(credentials.privateKey, TEXT_PIECES, random)]),
    )
  }))

test('damaged invoices, and sound ones with a damaged certificate', () =>
  expectTypedErrors(1200, ZATCAError, random => {
    const invoice = exampleInvoice('standard')
    if (random(2) === 0) return signInvoice(mutateJson(invoice, random) as Invoice, { credentials })
    // `with` returns a copy, so the shared certificate stays whole for later rounds. The new byte
    // may equal the old one; such a round may succeed.
    const damaged = certificate.with(random(certificate.length), random(256))
    return signInvoice(invoice, { credentials: { ...credentials, certificate: toBase64(damaged) } })
  }))

test('damaged answers of the gateway', async () => {
  await using gateway = await startTestGateway()
  const client = await onboardedClient(gateway, 'sandbox')
  const errors = [{ code: 'A', message: 'one' }]
  const validationResults = { errorMessages: errors, status: 'ERROR' }
  const answers = [
    { requestID: 7, binarySecurityToken: 'token', secret: 'secret' },
    { errors },
    { validationResults },
    { clearedInvoice: 'PGEvPg==' },
  ]
  const calls: readonly (() => ReturnType<Attempt>)[] = [
    () => issueProductionCSID(client.getEGS().getAPIClient(), 7),
    () => client.getEGS().checkInvoiceCompliance('<a/>', invoiceHash, 'uuid'),
    () => client.submitInvoice(exampleInvoice('standard')),
  ]
  await expectTypedErrors(1200, APIError, random => {
    const answer = pick(random, answers)
    // Either well-formed JSON with wrong contents or broken bytes. `stringify` gives undefined
    // when the mutation leaves nothing to write, hence the empty text.
    const content = pick(random, [
      JSON.stringify(mutateJson(answer, random)) ?? '',
      mutateBytes(Buffer.from(JSON.stringify(answer)), random),
    ])
    // The log of requests would otherwise grow for 1200 rounds and be measured as a leak.
    gateway.requests.length = 0
    gateway.behave()
    // 200 stands twice in the list to be drawn twice as often.
    gateway.misbehave({ kind: 'rubbish', content, status: pick(random, [200, 200, 202, 302, 400, 401, 500]) })
    return pick(random, calls)()
  })
})

const MEGABYTE = 2 ** 20
const certificateIssuedBy = (name: Buffer) =>
  toBase64(
    derSequence(
      derSequence(bytes('020101 3000'), name, bytes('3004 1700 1700 3000 3004 3000 0300')),
      bytes('3000 0300'),
    ),
  )
/**
 * In an object identifier a set high bit means that the number goes on, so these 262,144 bytes and
 * the closing 01 form one single arc.
 */
const hugeArc = der(TAG.OID, Buffer.concat([Buffer.alloc(MEGABYTE / 4, 0xff), bytes('01')]))

// The last column says whether the input is still valid: size alone is no reason for refusal, so
// the endless arc and the flood of attributes must succeed.
test.each<[string, () => Result<unknown>, boolean]>([
  ['a length of four gigabytes', () => parseCertificate(toBase64(bytes('30 84 ff ff ff ff 00'))), false],
  [
    'half a million empty elements',
    () => parseCertificate(toBase64(derSequence(Buffer.alloc(MEGABYTE)))),
    false,
  ],
  [
    'one endless arc',
    () => parseCertificate(certificateIssuedBy(derSequence(derSet(derSequence(hugeArc, derUtf8String('')))))),
    true,
  ],
  [
    'markers that never close',
    () => signInvoiceHash(invoiceHash, '-----BEGIN '.repeat(MEGABYTE / 10)),
    false,
  ],
  ['a tag of blanks', () => computeInvoiceHash(`<a${' '.repeat(MEGABYTE)}`), false],
  [
    'a flood of attributes',
    () => computeInvoiceHash(`<a${Array.from({ length: 50_000 }, (_, at) => ` k${at}=""`).join('')}/>`),
    true,
  ],
])('%s takes no longer than its size', async (_, work, success) => {
  const [result, ms] = await timed(work)
  expect(result.success).toBe(success)
  // Generous for one pass over a million characters, but out of reach for work that grows with
  // their square.
  expect(ms).toBeLessThan(3000)
})
