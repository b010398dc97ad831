import { spawnSync } from 'node:child_process'
import { readFileSync } from 'node:fs'
import { join } from 'node:path'
import { getCACertificates, setDefaultCACertificates } from 'node:tls'
import type { Certificate } from '../loopback/test-server.ts'
import { temporaryFolder } from '../temporary-folder.ts'

/** A certificate of `localhost` that this process trusts. Others are given its file. */
export function createTestCertificate(): Certificate & { readonly file: string } {
  const folder = temporaryFolder()
  const [file, keyFile] = [join(folder, 'certificate.pem'), join(folder, 'key.pem')]
  const subject = ['-subj', '/CN=localhost', '-addext', 'subjectAltName=DNS:localhost']
  const key = ['-newkey', 'ec', '-pkeyopt', 'ec_paramgen_curve:prime256v1', '-nodes', '-keyout', keyFile]
  const { status, stderr } = spawnSync('openssl', ['req', '-x509', '-out', file, ...subject, ...key])
  if (status !== 0) throw new Error(`openssl made no certificate: ${stderr}`)
  const cert = readFileSync(file, 'utf8')
  setDefaultCACertificates([...getCACertificates(), cert])
  return { file, cert, key: readFileSync(keyFile, 'utf8') }
}
