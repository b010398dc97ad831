import { isJsonObject } from '#common/json-object.ts'
import type { EGSState } from '#main/einvoice/index.ts'

/** What a device sends to sign in at the gateway: each secret, and the Authorization header's form of it. */
export const secretsOf = (state: EGSState): string[] =>
  (['compliance', 'production'] as const).flatMap(type => {
    const secret = state[`${type}Secret`]
    return secret ? [Buffer.from(`${state[`${type}Certificate`]}:${secret}`).toString('base64'), secret] : []
  })

/** The gateway, or a proxy before it, may quote what it was sent, and its answers are stored and shown. */
export function hideSecrets<Answer>(secrets: readonly string[], answer: Answer): Answer {
  function hidden(value: unknown): unknown {
    if (typeof value === 'string')
      return secrets.reduce((text, secret) => text.replaceAll(secret, '[hidden]'), value)
    if (Array.isArray(value)) return value.map(hidden)
    if (!isJsonObject(value)) return value
    return Object.fromEntries(Object.entries(value).map(([name, field]) => [name, hidden(field)]))
  }
  // safe cast: plain data keeps its shape, only its texts change
  return hidden(answer) as Answer
}
