import { readFileSync } from 'node:fs'
import { z } from 'zod'
import { isJsonObject } from '#common/json-object.ts'
import type { SecureStorage } from '#host/desktop-host.ts'
import { normalizeServerUrl } from './addresses.ts'

const optional = z.string().nullable().catch(null)

/** What the file of a connection says besides its records. What can't be read counts as absent. */
export const storedSettingsSchema = z.object({
  enabled: z.boolean().catch(false),
  serverUrl: optional.transform(address => (address && normalizeServerUrl(address)) || null),
  code: optional,
  /** Encrypted by the system's secure storage, as Base64. */
  tokenCipher: optional,
  tokenHint: optional,
})
type StoredSettings = z.infer<typeof storedSettingsSchema>

/** Doesn't decode the records, which come later in the file: they take longer than a request may. */
export const readStoredSettings = (path: string): StoredSettings =>
  storedSettingsSchema.parse(
    readStoredObject(path, file => {
      const records = file.indexOf('"mappings"')
      return records < 0 ? file.toString() : file.toString('utf8', 0, records).replace(/,\s*$/, '}')
    }) ?? {},
  )

/** Undefined when there is none, or it is damaged. */
export function readStoredObject(
  path: string,
  textOf = (file: Buffer) => file.toString(),
): object | undefined {
  try {
    const stored: unknown = JSON.parse(textOf(readFileSync(path)))
    return isJsonObject(stored) ? stored : undefined
  } catch {
    return undefined
  }
}

/** It is switched on, and has a server and a token. */
export const isConnected = ({ enabled, serverUrl, tokenCipher }: StoredSettings): boolean =>
  enabled && serverUrl !== null && tokenCipher !== null

/** Null when there is none, or it can't be decrypted now. */
export function decryptToken({ tokenCipher }: StoredSettings, storage?: SecureStorage): string | null {
  if (tokenCipher === null) return null
  try {
    return storage?.decrypt(Buffer.from(tokenCipher, 'base64')) || null
  } catch {
    return null
  }
}
