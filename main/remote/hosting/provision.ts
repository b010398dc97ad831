/*
 * Sends a shop's snapshot and device states to the hosting in one POST and returns the address it
 * answers with. The answer passes three gates: the exchange itself, the schema together with the
 * status, and the address check. A failure at the first two becomes the same refusal with its
 * reason as detail, while a wrong address has a refusal of its own.
 */
import { hash } from 'node:crypto'
import { z } from 'zod'
import { type AuthDomainError, refusal } from '#contract/domain-error.ts'
import { hostingMessages } from '#contract/messages/hosting-messages.ts'
import { exchange, jsonInPieces, reasonOf } from '#main/runtime/index.ts'
import type { DeviceState } from './device-states.ts'
import type { PlannedMove } from './move-file.ts'
import { findWorkspaceHost, validateCloudUrl } from './workspace-address.ts'

const TIMEOUT_MS = 180_000
const MAX_ANSWER_LENGTH = 100_000

const answerSchema = z.object({
  url: z.string().optional().catch(undefined),
  error: z.string().min(1).max(300).optional().catch(undefined),
})

interface MovedShop extends Pick<PlannedMove, 'transferId' | 'code'> {
  readonly database: Buffer
  readonly devices: readonly DeviceState[]
}

/** Hands the shop to the hosting. Returns its address there, the same one when it comes again. */
export async function provisionWorkspace(shop: MovedShop, apiKey: string): Promise<string> {
  const host = findWorkspaceHost()
  if (!host) throw refusal(hostingMessages.noHosting)
  const answer = await exchange(`https://${host}/api/provision`, {
    method: 'POST',
    headers: { 'X-Device-Key': apiKey, 'X-KOLVENPOS-Desktop': '1' },
    bodyInPieces: bodyOf(shop),
    timeoutMs: TIMEOUT_MS,
    longestAnswer: MAX_ANSWER_LENGTH,
  }).catch(failure => {
    throw notCompleted(reasonOf(failure))
  })
  // A field of the wrong type counts as absent and doesn't spoil the other one. An answer that is
  // no object leaves both undefined.
  const { url, error } = answerSchema.safeParse(answer.json).data ?? {}
  if (!answer.ok || !url) throw notCompleted(error ?? answer.status)
  return validateCloudUrl(url)
}

function bodyOf({ code, transferId, database, devices }: MovedShop): Buffer[] {
  // The hash is taken over the raw bytes, not over their base64 text, which is a third longer: 100
  // MiB become about 133.
  const snapshot = { database: database.toString('base64'), sha256: hash('sha256', database), zatca: devices }
  return Array.from(jsonInPieces({ code, transferId, snapshot }), piece => Buffer.from(piece))
}

const notCompleted = (reason: string | number): AuthDomainError =>
  refusal(hostingMessages.notCompleted, { detail: String(reason) })
