/*
 * Makes a fresh self-signed certificate for a TLS server on localhost, with a new key pair on
 * every call. Subject and issuer are the same name, and the certificate is signed with its own
 * private key, so trusting it takes no further certificate.
 */
import { generateKeyPairSync, randomUUID, X509Certificate } from 'node:crypto'
import { writeFileSync } from 'node:fs'
import { join } from 'node:path'
import { getCACertificates, setDefaultCACertificates } from 'node:tls'
import { der, derSequence, derUtf8String, OID, rdn } from '#main/einvoice/index.ts'
import { issueCertificate } from '../issue-certificate.ts'
import type { Certificate } from '../loopback/test-server.ts'
import { temporaryFolder } from '../temporary-folder.ts'

const HOST = 'localhost'
/**
 * Context-specific tag 2, the form of a DNS name among the alternative names of X.509.
 */
const DNS_NAME = 0x82
const DAY_MS = 24 * 60 * 60 * 1000

/** A certificate of `localhost` that this process trusts. Others are given its file. */
export function createTestCertificate(): Certificate & { readonly file: string } {
  const { publicKey, privateKey } = generateKeyPairSync('ec', { namedCurve: 'prime256v1' })
  // a name of its own: trusted certificates are found by it
  const name = derSequence(rdn(OID.commonName, derUtf8String(randomUUID())))
  const now = Date.now()
  const content = {
    key: publicKey,
    subject: name,
    issuer: name,
    alternativeName: derSequence(der(DNS_NAME, Buffer.from(HOST))),
    validFrom: new Date(now - DAY_MS),
    validTo: new Date(now + 30 * DAY_MS),
  }
  const cert = new X509Certificate(issueCertificate(content, privateKey)).toString()
  const file = join(temporaryFolder(), 'certificate.pem')
  writeFileSync(file, cert)
  // The call replaces the whole list, so the present certificates are passed along; without them
  // this process would trust nothing else.
  setDefaultCACertificates([...getCACertificates(), cert])
  return { file, cert, key: String(privateKey.export({ type: 'pkcs8', format: 'pem' })) }
}
