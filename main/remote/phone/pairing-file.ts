import { isUtf8 } from 'node:buffer'
import { readFileSync, statSync } from 'node:fs'
import { z } from 'zod'
import { refusal } from '#contract/domain-error.ts'
import { phoneMessages } from '#contract/messages/phone-messages.ts'
import { MasterKeyUnreadable } from '#host/desktop-host.ts'
import {
  protectText,
  recordError,
  replaceFile,
  type StateProtection,
  unprotectText,
} from '#main/runtime/index.ts'

const storedCodeSchema = z.object({
  code: z.string(),
  /** The phone token that was in force when the code was issued. */
  token: z.string(),
  createdAt: z.string(),
  expiresAt: z.string(),
  /** Redeemed, or retired. */
  used: z.boolean(),
})
export type StoredCode = z.infer<typeof storedCodeSchema>

const trackCodesSchema = z.object({ retail: z.string(), cafe: z.string(), createdAt: z.string() })

// only the token is indispensable: whatever else is damaged can be made anew
const pairingSchema = z.object({
  /** What every paired phone presents. */
  token: z.string().min(1),
  createdAt: z.string().catch(''),
  /** Oldest first. */
  codes: z.array(storedCodeSchema).catch([]),
  /** When a phone paired last. */
  pairedAt: z.string().optional().catch(undefined),
  demoMode: z.boolean().optional().catch(undefined),
  posTrackCodes: trackCodesSchema.optional().catch(undefined),
})
export type PosSyncFile = z.infer<typeof pairingSchema>

export const PAIRING_FILE = 'pos-sync.json'

/**
 * Undefined when there is none, or when it is damaged. Refuses while the file or its key can't be read: a new token
 * in its place would lock the paired phones out.
 */
export function readPairing(path: string, protection: StateProtection): PosSyncFile | undefined {
  try {
    // not existsSync: a folder that may not be read must not look like a missing file
    if (!statSync(path, { throwIfNoEntry: false })) return undefined
    const bytes = readFileSync(path)
    const json = isPlain(bytes) ? bytes.toString() : unprotectText(bytes, protection)
    return json === undefined ? undefined : pairingIn(json)
  } catch (failure) {
    recordError('pos-sync', failure)
    throw failure instanceof MasterKeyUnreadable ? failure : refusal(phoneMessages.phonePairingUnreadable)
  }
}

export function writePairing(path: string, protection: StateProtection, pairing: PosSyncFile): void {
  try {
    replaceFile(path, protectText(JSON.stringify(pairing, null, 2), protection))
  } catch (failure) {
    recordError('pos-sync', failure)
    throw failure instanceof MasterKeyUnreadable ? failure : refusal(phoneMessages.phonePairingNotSaved)
  }
}

/** Unprotected JSON, or nothing at all. Encrypted bytes can begin with "{" too, but they are no text. */
const isPlain = (bytes: Buffer): boolean => isUtf8(bytes) && /^\s*(?:\{|$)/.test(bytes.toString())

function pairingIn(json: string): PosSyncFile | undefined {
  try {
    return pairingSchema.safeParse(JSON.parse(json)).data
  } catch {
    return undefined // the parser's message would quote the token
  }
}
