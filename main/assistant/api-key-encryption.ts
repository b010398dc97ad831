import { createCipheriv, createDecipheriv, createHash, randomBytes } from 'node:crypto'
import { existsSync } from 'node:fs'
import { getMachineId, readKeyFile, replaceFile } from '#main/runtime/index.ts'

const CIPHER = 'aes-256-cbc'
const IV_BYTES = 16
const INSTALLATION_BYTES = 15 // 20 characters

/** Derived from the computer and the installation, so a stored API key decrypts only there. */
function encryptionKey(installationFile: string): Buffer {
  const installation = getOrCreateInstallationText(installationFile)
  return createHash('sha256')
    .update(`${installation}${getMachineId()}-${process.platform}-${process.arch}`)
    .digest()
}

/** A secret of this installation: 20 characters and a hyphen. It is made when it is first needed. */
function getOrCreateInstallationText(path: string): string {
  const known = readKeyFile(path, content => /^.{20}-$/u.exec(content.toString().trimEnd())?.[0])
  if (known) return known
  const text = `${randomBytes(INSTALLATION_BYTES).toString('base64url')}-`
  replaceFile(path, text)
  return text
}

export function encryptApiKey(apiKey: string, installationFile: string): string {
  if (!apiKey) return ''
  const iv = randomBytes(IV_BYTES)
  const cipher = createCipheriv(CIPHER, encryptionKey(installationFile), iv)
  return `${iv.toString('hex')}:${cipher.update(apiKey, 'utf8', 'hex')}${cipher.final('hex')}`
}

/** Returns an empty string if decryption fails for any reason: the API key has to be entered again. */
export function decryptApiKey(stored: string, installationFile: string): string {
  const [iv, encrypted, ...rest] = stored.split(':')
  if (!iv || !encrypted || rest.length > 0 || !existsSync(installationFile)) return ''
  try {
    const decipher = createDecipheriv(CIPHER, encryptionKey(installationFile), Buffer.from(iv, 'hex'))
    const bytes = Buffer.concat([decipher.update(encrypted, 'hex'), decipher.final()])
    // one wrong key in 256 passes the padding check, but its output is not valid UTF-8
    return new TextDecoder('utf-8', { fatal: true }).decode(bytes)
  } catch {
    return ''
  }
}
