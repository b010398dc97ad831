import { randomBytes } from 'node:crypto'
import { readKeyFile, replaceFile } from '#main/runtime/index.ts'

const RANDOM_BYTES = 15 // 20 characters

/** A secret of this installation: 20 characters and a hyphen. It is made when it is first needed. */
export function getOrCreateInstallationText(path: string): string {
  const known = readKeyFile(path, content => /^.{20}-$/u.exec(content.toString().trimEnd())?.[0])
  if (known) return known
  const text = `${randomBytes(RANDOM_BYTES).toString('base64url')}-`
  replaceFile(path, text)
  return text
}
