import { generateKeyPairSync, randomUUID, X509Certificate } from 'node:crypto'
import { writeFileSync } from 'node:fs'
import { join } from 'node:path'
import { io, NodeWebSocket } from 'socket.io-client'
import { expect, test, vi } from 'vitest'
import { createDesktopHost } from '#host/index.ts'
import { readSystemAuthorities } from '#host/read-system-authorities.ts'
import { thisSystem } from '#host/this-system.ts'
import { wideText, windowsLibrary } from '#host/windows/calls.ts'
import { createDesk } from '#host/windows/desk.ts'
import { der, derSequence, derUtf8String, OID, pemEncode, rdn } from '#main/einvoice/index.ts'
import { beforeFirstHttps, exchange } from '#main/runtime/index.ts'
import { issueCertificate } from '#main/testing/issue-certificate.ts'
import { type ReceivedRequest, TestServer } from '#main/testing/loopback/test-server.ts'
import { WakeUps } from '#main/testing/platform/wake-ups.ts'
import { temporaryFolder } from '#main/testing/temporary-folder.ts'
import { testClock } from '#main/testing/test-clock.ts'

const DAY_MS = 24 * 60 * 60 * 1000

/** A certificate of `localhost`, and that of the authority that has issued it, as a virus scanner makes them. */
function openHttps() {
  const [authority, server] = [0, 1].map(() => generateKeyPairSync('ec', { namedCurve: 'prime256v1' }))
  if (!authority || !server) throw new Error('no keys')
  const issuer = derSequence(rdn(OID.commonName, derUtf8String(`Scanner ${randomUUID()}`)))
  const common = {
    issuer,
    alternativeName: derSequence(der(0x82, Buffer.from('localhost'))),
    validFrom: new Date(Date.now() - DAY_MS),
    validTo: new Date(Date.now() + DAY_MS),
  }
  const subject = derSequence(rdn(OID.commonName, derUtf8String('localhost')))
  const issue = (holder: { key: typeof server.publicKey; subject: Buffer; isAuthority: boolean }) =>
    issueCertificate({ ...common, ...holder }, authority.privateKey)
  return {
    authority: issue({ key: authority.publicKey, subject: issuer, isAuthority: true }),
    cert: new X509Certificate(issue({ key: server.publicKey, subject, isAuthority: false })).toString(),
    key: String(server.privateKey.export({ type: 'pkcs8', format: 'pem' })),
  }
}

class SecureServer extends TestServer {
  readonly wakeUps = new WakeUps(this.http, () => true)
  protected receive = (request: ReceivedRequest) => request
  protected answer = () => ({ status: 200, body: 'reached' })
}

/** The certificate with a serial number that Windows accepts and Node can't read. */
function unreadable(certificate: Buffer): Buffer {
  const spoilt = Buffer.from(certificate)
  const version = Buffer.from([0xa0, 3, 2, 1, 2])
  spoilt.writeUInt16BE(0, spoilt.indexOf(version) + version.length + 2)
  return spoilt
}

const crypt32 = windowsLibrary('crypt32.dll', {
  CertAddEncodedCertificateToSystemStoreW: { arguments: ['pointer', 'pointer', 'uint32'], return: 'int32' },
})

function addToWindows(store: string, ...certificates: readonly Buffer[]): void {
  const add = crypt32().CertAddEncodedCertificateToSystemStoreW
  for (const certificate of certificates)
    expect(add(wideText(store), certificate, certificate.length)).toBe(1)
}

/** Gives certificates to the system, and to nobody else. */
function haveSystemTrust(...certificates: readonly Buffer[]): void {
  if (process.platform === 'win32') {
    addToWindows('Root', ...certificates)
    return
  }
  const folder = temporaryFolder()
  for (const [at, certificate] of certificates.entries())
    writeFileSync(join(folder, `${at}.pem`), pemEncode('CERTIFICATE', certificate))
  vi.stubEnv('SSL_CERT_DIR', folder)
}

test('what the system trusts is trusted by requests and by the connection for orders, even if it came later', async () => {
  const { authority, ...certificate } = openHttps()
  await using server = new SecureServer(certificate)
  await server.listening
  const ask = () => exchange(server.url, { timeoutMs: 60_000, longestAnswer: 100 })

  const application = temporaryFolder()
  writeFileSync(join(application, 'package.json'), '{"version":"1.0.0"}')
  const system = { ...thisSystem, desk: createDesk({ keepsSpare: false }) }
  const host = createDesktopHost({ application, arguments: [], system })
  using clock = testClock()
  beforeFirstHttps(() => host.trustSystemAuthorities())
  await expect(ask()).rejects.toThrow('certificate')

  haveSystemTrust(unreadable(authority), authority)
  await clock.advance(5 * 60_000)
  expect(await Promise.all([ask(), ask()])).toMatchObject([{ json: 'reached' }, { json: 'reached' }])
  const socket = io(server.url, { transports: [NodeWebSocket] })
  await expect.poll(() => server.wakeUps.connected).toBe(1)
  socket.close()
})

test.runIf(process.platform === 'win32')('an authority that Windows only keeps is not trusted', async () => {
  const [trusted, kept] = [openHttps().authority, openHttps().authority]
  addToWindows('Root', trusted)
  addToWindows('CA', kept) // any program may, and Windows asks nobody
  const found = (await readSystemAuthorities()).map(pem => new X509Certificate(pem).raw.toString('hex'))
  expect(found).toContain(trusted.toString('hex'))
  expect(found).not.toContain(kept.toString('hex'))
})
