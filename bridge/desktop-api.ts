/*
 * Builds the desktop API from the channel table: each row becomes a member of its group, either a
 * subscription or a request. A request shapes and checks its arguments, goes through the given
 * `invoke`, and has its answer converted as the row says. The transport is passed in, so the
 * desktop's script and the browser's page share these rules. The bare import stands first so that
 * it is evaluated before the schemas load.
 */
import './without-eval.ts'
import type { z } from 'zod'
import type { ChannelEntry } from '#contract/channel.ts'
import { channels } from '#contract/channels.ts'
import type { DesktopApi } from '#contract/desktop-api.ts'
import { wireFormOf } from '#contract/error-payload.ts'
import { schemaRefusal } from '#contract/schema-refusal.ts'

/** Sends one request: its payload, if it has one, and its key, if it takes one. */
export type Invoke = (row: ChannelEntry, ...args: [payload?: unknown, key?: string]) => Promise<unknown>
type Subscribe = (channel: string, listener: (payload: unknown) => void) => () => void

export function createDesktopApi(invoke: Invoke, subscribe: Subscribe, contextIsolation = true): DesktopApi {
  const api: Record<string, Record<string, unknown>> = { security: { contextIsolation } }
  for (const row of Object.values<ChannelEntry>(channels)) {
    const [group, member] = row.api.split('.') as [string, string]
    api[group] ??= {}
    api[group][member] = row.push
      ? (listener: (payload: unknown) => void) => subscribe(row.channel, listener)
      : requestOf(row, invoke)
  }
  return api as DesktopApi
}

function requestOf(row: ChannelEntry, invoke: Invoke): (...args: unknown[]) => Promise<unknown> {
  return async (...args) => {
    // A refused payload throws here, before `invoke` is called, so nothing is sent.
    const answer = await invoke(row, ...sentOf(row, args))
    switch (row.answer) {
      case 'ok':
        return { ok: true }
      case 'nothing':
        return undefined
      case 'text':
        return String(answer)
      case undefined:
        // An absent answer is checked as null, so a schema for a result that may be missing must
        // accept null.
        return row.result ? row.result.parse(answer ?? null) : answer
    }
  }
}

function sentOf(row: ChannelEntry, args: readonly unknown[]): [payload?: unknown, key?: string] {
  if (!row.request) return []
  const payload = row.requestCheckedBy ? payloadOf(row, args) : checked(row.request, payloadOf(row, args))
  const key = row.takesKey && args[1]
  // The key is left out, not sent as undefined, so the argument list keeps its length of one.
  return typeof key === 'string' ? [payload, key] : [payload]
}

function checked(schema: z.ZodType, payload: unknown): unknown {
  const { data, error } = schema.safeParse(payload)
  if (error) throw new Error(wireFormOf(schemaRefusal(error))) // as the service words it
  return data
}

function payloadOf(row: ChannelEntry, args: readonly unknown[]): unknown {
  // The names follow the order of the arguments: ('p1', ['g1']) becomes { productId: 'p1',
  // groupIds: ['g1'] }.
  if (row.args) return Object.fromEntries(row.args.map((name, index) => [name, args[index]]))
  return row.absentFor === undefined && row.absent !== undefined ? (args[0] ?? row.absent) : args[0]
}
