import { execFileSync, spawnSync } from 'node:child_process'
import { renameSync } from 'node:fs'
import { ensureProgram } from '../debian-package.ts'

const signer = 'osslsigncode'
/** It waits for ever for a time stamp server that doesn't answer. */
const patienceMs = 120_000

/** Signs a Windows program with the certificate that the environment names; false when it names none. */
export function signProgram(file: string, environment = process.env): boolean {
  const {
    KOLVEN_SIGNING_CERTIFICATE: certificate,
    KOLVEN_SIGNING_KEY: key,
    KOLVEN_SIGNING_PASSWORD_FILE: passwordFile,
    KOLVEN_SIGNING_TIME_SERVER: timeServer,
  } = environment
  if (!certificate) return false
  ensureProgram(signer, signer, 'the signer of Windows programs')
  const signed = `${file}.signed`
  const options = [
    ...(key ? ['-certs', certificate, '-key', key] : ['-pkcs12', certificate]),
    ...(passwordFile ? ['-readpass', passwordFile] : []),
    ...(timeServer ? ['-ts', timeServer] : []),
  ]
  execFileSync(signer, ['sign', ...options, '-n', 'KOLVENPOS', '-in', file, '-out', signed], {
    stdio: ['inherit', 'ignore', 'inherit'],
    timeout: patienceMs,
  })
  renameSync(signed, file)
  refuseExpired(file)
  return true
}

/** The signer takes an expired certificate, but Windows doesn't. */
function refuseExpired(file: string): void {
  // its exit code only says whether this machine knows the authority
  const { stdout } = spawnSync(signer, ['verify', '-in', file], { encoding: 'utf8' })
  const end = /notAfter : (.+)/.exec(stdout)?.[1] ?? ''
  if (Date.parse(end) < Date.now()) throw new Error(`The signing certificate expired on ${end}`)
}
