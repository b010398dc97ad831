import './without-eval.ts'
import { z } from 'zod'
import type { ChannelEntry } from '#contract/channel.ts'
import { channels } from '#contract/channels.ts'
import type { DesktopApi } from '#contract/desktop-api.ts'

/** One request: a channel and at most one payload. Fails with the error payload's text when refused. */
type Invoke = (channel: string, ...payload: [payload?: unknown]) => Promise<unknown>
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
  const request = row.requestCheckedBy ? z.unknown() : row.request
  return async (...args) => {
    const answer = row.request
      ? await invoke(row.channel, request?.parse(payloadOf(row, args)))
      : await invoke(row.channel)
    switch (row.answer) {
      case 'ok':
        return { ok: true }
      case 'nothing':
        return undefined
      case 'text':
        return String(answer)
      case undefined:
        return row.result ? row.result.parse(answer ?? null) : answer
    }
  }
}

function payloadOf(row: ChannelEntry, args: readonly unknown[]): unknown {
  if (row.args) return Object.fromEntries(row.args.map((name, index) => [name, args[index]]))
  return row.absentFor === undefined && row.absent !== undefined ? (args[0] ?? row.absent) : args[0]
}
