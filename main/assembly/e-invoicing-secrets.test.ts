/*
 * Leads a device through its whole life against a test gateway and then searches everything the
 * application left behind for secrets. While the steps run, `watchGateway` and `noteKey` collect
 * the passwords, credentials and keys in one set. Each onboarding step first fails in all the ways
 * of `failuresOf` and then succeeds, and invoices are answered with the device's own secrets. At
 * the end the files, the database, the traces and the answers to requests are searched for each
 * member of the set.
 */
import { readdirSync, readFileSync } from 'node:fs'
import { join } from 'node:path'
import { sql } from 'drizzle-orm'
import { expect, test, vi } from 'vitest'
import type { DesktopHost } from '#host/desktop-host.ts'
import type { EGSState } from '#main/einvoice/index.ts'
import { type Db, initializeLogger, registerHandlers } from '#main/runtime/index.ts'
import { supportHandlers } from '#main/support/index.ts'
import { collectTraces } from '#main/testing/collect-traces.ts'
import type { Fault } from '#main/testing/gateway/faults.ts'
import { startTestGateway } from '#main/testing/gateway/test-gateway.ts'
import { temporaryFolder } from '#main/testing/temporary-folder.ts'
import { TEST_DEVICE_FORM } from '#main/testing/test-device-form.ts'
import { testInvoice } from '#main/testing/test-invoice.ts'
import { createProduct } from '#main/testing/test-product.ts'
import { sell, startShift } from '#main/testing/test-sale.ts'
import { openTestShop } from '#main/testing/test-shop.ts'

/**
 * Set up before the test runs and searched at its end, like the files and the database.
 */
const traces = collectTraces()

/** Short and plain, so that the log's own redaction of long runs doesn't cover for anybody. */
const STRAY_SECRET = 'strayCertificateSecret'

/** The ways in which a call for a certificate fails with something secret in the gateway's answer. */
const failuresOf = (quoted: readonly string[]): Fault[] => [
  {
    kind: 'answer',
    status: 200,
    body: { requestID: 'none', binarySecurityToken: 'x', secret: STRAY_SECRET },
  },
  { kind: 'answer', status: 200, body: { requestID: 7, secret: STRAY_SECRET } },
  { kind: 'answer', status: 200, body: { requestID: 7, binarySecurityToken: 'x', secret: STRAY_SECRET } },
  { kind: 'answer', status: 500, body: { secret: STRAY_SECRET } },
  { kind: 'rubbish', content: `{"secret":"${STRAY_SECRET}` },
  {
    kind: 'answer',
    status: 400,
    body: { errors: quoted.map(text => ({ message: `${text} is not valid` })) },
  },
  { kind: 'flawed-certificate', otherKey: true },
  { kind: 'lose-answer' },
]

/** An answer about an invoice that repeats the device's secrets, and the Authorization headers made of them. */
function quoting(state: EGSState, status: number): Fault {
  const errorMessages = [
    { message: state.complianceSecret },
    { message: state.productionSecret },
    { code: btoa(`${state.complianceCertificate}:${state.complianceSecret}`) },
    { code: btoa(`${state.productionCertificate}:${state.productionSecret}`) },
  ]
  return { kind: 'answer', status, body: { validationResults: { status: 'ERROR', errorMessages } } }
}

test('no key, secret or one-time password gets out in the life of a device, whatever fails', async () => {
  await using gateway = await startTestGateway()
  // Two texts are known from the start: the one that the faulty answers carry, and the words that
  // head a private key in PEM form.
  const secrets = new Set([STRAY_SECRET, 'PRIVATE KEY'])
  // Has to come before the first call to the gateway, or the secrets of that call would be missing
  // from the search.
  watchGateway(secrets)
  const [userDataFolder, desktop] = [temporaryFolder(), temporaryFolder()]
  const logFile = initializeLogger(userDataFolder, false)
  const shop = await openTestShop({ userDataFolder, zatcaGateway: { baseUrl: gateway.baseUrl } })
  // Holds just the parts of the host that this test provides, hence the cast. The desktop is a
  // temporary folder, so an exported report can be searched too.
  const host = { folders: { desktop: async () => desktop }, revealFile() {}, openInBrowser: async () => true }
  const support = { host: host as unknown as DesktopHost, logFile, databasePath: '', updateStatus: () => '' }
  registerHandlers(shop.router, supportHandlers(support))
  // The settled results include rejections, so the text of an error is searched as well as a
  // regular answer.
  const answers = vi.spyOn(shop.router, 'request')
  const { request } = shop

  const { deviceId } = await request('zatca:create-device', TEST_DEVICE_FORM)
  const state = () => shop.einvoicing.manager.onboardingState(deviceId)?.egsState ?? {}
  // Takes the line after the PEM header. It is called again after each step that might have
  // replaced the key.
  const noteKey = () => {
    // the later lines of a key hold its public half
    const [, firstLine = ''] = state().privateKey?.split('\n') ?? []
    secrets.add(firstLine)
  }
  noteKey()
  await request('zatca:generate-csr', { deviceId })
  noteKey()
  const invoice = testInvoice({ previousInvoiceHash: undefined })
  const newOtp = () => gateway.newOtp('production')
  // The order matters, as each step builds on the state that the one before it has left. Beside
  // each channel stands the gateway call that is made to fail.
  for (const [channel, on] of [
    ['zatca:start-onboarding', 'POST /compliance'],
    ['zatca:finish-onboarding', 'POST /production/csids'],
    ['zatca:renew', 'PATCH /production/csids'],
  ] as const) {
    // The list is built here only for its indexes. The fault itself is made inside the loop, with
    // the secrets of that moment.
    for (const index of failuresOf([]).keys()) {
      const otp = newOtp()
      const { complianceSecret = '', productionSecret = '' } = state()
      // What the gateway quotes back in its answer with status 400: the password just given,
      // except when finishing, and the secrets that the device holds now.
      const sent = [channel === 'zatca:finish-onboarding' ? '' : otp, complianceSecret, productionSecret]
      gateway.misbehave(failuresOf(sent)[index] as Fault, { on })
      expect((await request(channel, { deviceId, otp })).success).toBe(false)
    }
    // After all the failures the same step must still go through, which also gives the next one
    // its starting state.
    expect((await request(channel, { deviceId, otp: newOtp() })).success).toBe(true)
    noteKey()
    // Invoices are sent at this point alone, once the device has finished onboarding and has
    // production credentials for `quoting` to repeat.
    if (channel !== 'zatca:finish-onboarding') continue
    for (const status of [200, 400])
      for (const invoiceChannel of ['zatca:check-compliance', 'zatca:submit'] as const) {
        gateway.misbehave(quoting(state(), status))
        // The placeholder proves that the gateway's message did arrive and was masked, rather than
        // dropped as a whole.
        expect(JSON.stringify(await request(invoiceChannel, { deviceId, invoice }))).toContain('[hidden]')
      }
  }
  const refusedOtp = newOtp()
  // Added by hand, because `watchGateway` only learns of passwords that are really sent.
  secrets.add(refusedOtp)
  await request('zatca:onboard', { deviceId, otp: refusedOtp })
  // Without a `deviceId` the request must be rejected, and the error must not repeat the password
  // that came with it.
  await expect(request('zatca:renew', { otp: refusedOtp })).rejects.toThrow()

  for (const channel of ['zatca:sign', 'zatca:submit'] as const)
    expect((await request(channel, { deviceId, invoice })).success).toBe(true)
  await startShift(shop)
  // The report of the following sale fails with an answer full of secrets, which puts them within
  // reach of the stored invoice and its history.
  gateway.misbehave(quoting(state(), 502), { on: 'reporting' })
  await sell(shop, [{ productId: await createProduct(shop, { sellingPrice: 10, initialStock: 1 }) }])
  // Polled, because the sale may return before the attempt to report it has been recorded.
  await expect.poll(async () => (await request('zatca:monitor')).rows[0]?.attempts).toBe(1)
  const { id } = (await request('zatca:invoices'))[0] ?? {}
  expect(await request('zatca:resend', { id })).toMatchObject({ accepted: true })
  await request('zatca:monitor-detail', { id })
  // Asks for the remaining views and the support report, so that their content is part of the
  // search.
  for (const channel of ['zatca:status', 'zatca:alerts', 'zatca:onboarding-log', 'support:export'] as const)
    await request(channel)

  const places = {
    ...filesIn(userDataFolder),
    ...filesIn(desktop),
    database: everyRow(shop.db),
    traces: traces.join('\n'),
    answers: JSON.stringify(answers.mock.settledResults, (_, value) =>
      value instanceof Error ? value.stack : value,
    ),
  }
  // the search covers what it should: the failures are in the journal, the log and the report
  expect(Object.values(places).filter(text => text.includes('onboarding.renew.fail'))).toHaveLength(3)
  // Guards against a search that passes because hardly any secrets were collected.
  expect(secrets.size).toBeGreaterThan(30)
  // Each leak is listed with its place, so a failure shows where to look.
  const leaks = Object.entries(places).flatMap(([place, text]) =>
    [...secrets].filter(secret => holds(text, secret)).map(secret => `${secret} in ${place}`),
  )
  expect(leaks).toEqual([])
})

/** Notes what travels to and from the gateway, so that the secret of a refused certificate is known too. */
function watchGateway(secrets: Set<string>): void {
  // Keeps the real function; calling `fetch` inside the mock would call the mock again.
  const send = fetch
  vi.spyOn(globalThis, 'fetch').mockImplementation(async (url, options) => {
    // The headers are noted before the request goes out, so a call whose answer is lost still
    // counts. Without the word Basic, the credentials are also found where they stand alone.
    const headers = new Headers(options?.headers)
    for (const sent of [headers.get('otp'), headers.get('authorization')?.replace('Basic ', '')])
      if (sent) secrets.add(sent)
    const response = await send(url, options)
    // Reads a copy, since a body can be read only once and the application still needs it.
    const [, secret] = /"secret":"([^"]+)"/.exec(await response.clone().text()) ?? []
    if (secret) secrets.add(secret)
    return response
  })
}

/** Six digits also occur by chance inside an id or a hash. */
const holds = (text: string, secret: string): boolean =>
  /^\d+$/.test(secret) ? new RegExp(`\\b${secret}\\b`).test(text) : text.includes(secret)

/**
 * Goes through subfolders too and reads each file as text, whatever its format.
 */
const filesIn = (folder: string): Record<string, string> =>
  Object.fromEntries(
    readdirSync(folder, { recursive: true, withFileTypes: true })
      .filter(entry => entry.isFile())
      .map(({ parentPath, name }) => [name, readFileSync(join(parentPath, name), 'utf8')]),
  )

/**
 * Takes the table names from the schema, so a table that is added later is searched without a
 * change here.
 */
const everyRow = (db: Db): string =>
  JSON.stringify(
    db
      .all<{ name: string }>(sql`SELECT name FROM sqlite_schema WHERE type = 'table'`)
      .map(({ name }) => db.all(sql`SELECT * FROM ${sql.identifier(name)}`)),
  )
