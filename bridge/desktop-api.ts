import './without-eval.ts'
import { z } from 'zod'
import type { AnswerOf, ArgumentsOf, ChannelEntry } from '#contract/channel.ts'
import { channels } from '#contract/channels.ts'

type Channels = typeof channels
type Entry = Channels[keyof Channels]
type GroupOf<Api> = Api extends `${infer Group}.${string}` ? Group : never
type MemberOf<Api, Group extends string> = Api extends `${Group}.${infer Member}` ? Member : never
type EntryAt<Api extends string> = Extract<Entry, { api: Api }>

type Operation<Row> = Row extends { push: true }
  ? (listener: (payload: unknown) => void) => () => void
  : (...args: ArgumentsOf<Row>) => Promise<AnswerOf<Row>>

/** The one object through which the screens call the service process. */
export type DesktopApi = {
  readonly [Group in GroupOf<Entry['api']>]: {
    [Member in MemberOf<Entry['api'], Group>]: Operation<EntryAt<`${Group}.${Member}`>>
  }
} & { readonly security: { readonly contextIsolation: boolean } }

declare global {
  /** Set by the bridge in the desktop window, by the page itself in a browser. */
  var desktopApi: DesktopApi | undefined
}

/** One request: a channel and at most one payload. Fails with the error payload's text when refused. */
export type Invoke = (channel: string, ...payload: [payload?: unknown]) => Promise<unknown>
export type Subscribe = (channel: string, listener: (payload: unknown) => void) => () => void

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
  const request = row.requestCheckedBy === 'service' ? z.unknown() : row.request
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
  return args[0] === undefined && row.absentFor === undefined ? row.absent : args[0]
}
