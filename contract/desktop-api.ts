import type { AnswerOf, ArgumentsOf } from './channel.ts'
import type { channels } from './channels.ts'

type Channels = typeof channels
type Entry = Channels[keyof Channels]
type GroupOf<Api> = Api extends `${infer Group}.${string}` ? Group : never
type MemberOf<Api, Group extends string> = Api extends `${Group}.${infer Member}` ? Member : never
type EntryAt<Api extends string> = Extract<Entry, { api: Api }>

type Operation<Row> = Row extends { push: true }
  ? (listener: (payload: AnswerOf<Row>) => void) => () => void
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
