import './messages/rule-messages.ts'
import { z } from 'zod'

/** One row of the channel table: everything that both halves need to know of a request. */
export interface ChannelEntry {
  readonly channel: string
  /** Group and member of the desktop API through which the screens call it. */
  readonly api: `${string}.${string}`
  /** "writes" is whatever has an effect that lasts, outside the shop's data too, such as a printed page. */
  readonly does: 'reads' | 'writes'
  /** Who may call it from a browser. */
  readonly browsers: 'public' | 'signed in' | 'closed'
  /** It moves money or goods, or a sale hangs on it: the screens send a request key, and it is carried out once. */
  readonly takesKey?: true
  /** The same, with the key in the payload's `requestKey`, which is stored with the document. */
  readonly keyInPayload?: true
  /** It writes, but a second time changes nothing more. */
  readonly mayRepeat?: true
  /** A cashier waits for its answer: a browser that hears nothing for a few seconds sends it again, then gives up. */
  readonly isLookUp?: true
  /** It changes nothing that the books have to follow. */
  readonly leavesNothingToPost?: true
  /** It goes on answering when the others are removed, until the process ends. */
  readonly answersToTheEnd?: true
  /** Asked so often that only a slow or failed call is logged. */
  readonly isQuiet?: true
  /** Absent: the request carries no payload. */
  readonly request?: z.ZodType
  /** `typed<Result>()` where the answer is handed on unchecked. Without a result, a channel can have no handler. */
  readonly result?: z.ZodType
  /** What a missing payload is read as. */
  readonly absent?: unknown
  readonly absentFor?: 'service'
  /** Both halves check a payload, unless the service alone is named here, or the handler, which gets it raw. */
  readonly requestCheckedBy?: 'service' | 'handler'
  /** Whoever lacks the permission is told so before the payload is looked at. */
  readonly permissionFirst?: true
  /** The payload can be too long to check at once: the handler gets it raw, and checks it in slices. */
  readonly checkedInSlices?: true
  /** The result can be too long to check or to send at once: it is `typed`, and the window gets it in pieces. */
  readonly answeredInPieces?: true
  /** The member takes these fields one by one and sends them as one record. */
  readonly args?: readonly string[]
  /** The member answers this in place of the result, once the request has succeeded. */
  readonly answer?: 'ok' | 'nothing' | 'text'
  /** A message from the service process to the page, not a request. */
  readonly push?: true
  /** Not listed in `IPC_CHANNELS`; callers use the channel string. */
  readonly outsideTable?: true
}

/** A long list that is unpacked as it is sent. */
export interface PackedList<Row> {
  readonly length: number
  slice(from: number, to: number): Row[]
  toJSON(): Row[]
}
/** A result as the service may hand it on. */
export type MayBePacked<Result> = {
  [Field in keyof Result]: Result[Field] extends (infer Row)[]
    ? Result[Field] | PackedList<Row>
    : Result[Field]
}

/** A result that has a type for both halves, but no check at run time. */
export const typed = <Result>(): z.ZodType<Result, Result> => z.custom<Result>()

/** Keeps the literal names, from which the types of the desktop API and of the handlers follow. */
export const defineChannels = <const Rows extends Record<string, ChannelEntry>>(rows: Rows): Rows => rows

type SchemaInput<Schema> = Schema extends z.ZodType ? z.input<Schema> : undefined
type SchemaOutput<Schema> = Schema extends z.ZodType ? z.output<Schema> : unknown
type Field<Payload, Name> = Name extends keyof Payload ? Payload[Name] : never

/** What a screen hands to the member of the desktop API. */
export type ArgumentsOf<Entry> = Entry extends { args: infer Names extends readonly string[] }
  ? { -readonly [Index in keyof Names]: Field<SchemaInput<RequestSchema<Entry>>, Names[Index]> }
  : Entry extends { request: infer Schema }
    ? Entry extends { takesKey: true }
      ? [input: SchemaInput<Schema>, key?: string]
      : Entry extends { absent: unknown; absentFor?: undefined }
        ? [input?: SchemaInput<Schema>]
        : [input: SchemaInput<Schema>]
    : []
type RequestSchema<Entry> = Entry extends { request: infer Schema } ? Schema : undefined

/** What the member of the desktop API answers. */
export type AnswerOf<Entry> = Entry extends { answer: 'ok' }
  ? { ok: true }
  : Entry extends { answer: 'nothing' }
    ? undefined
    : Entry extends { answer: 'text' }
      ? string
      : Entry extends { result: infer Schema }
        ? SchemaOutput<Schema>
        : unknown

/** What a handler is given: the checked payload, unless it is to check it itself. */
export type PayloadOf<Entry> = Entry extends { checkedInSlices: true } | { requestCheckedBy: 'handler' }
  ? unknown
  : Entry extends { request: infer Schema }
    ? SchemaOutput<Schema>
    : undefined

/** What a handler may answer: nothing at all, while its channel has no result type. */
export type ResultOf<Entry> = Entry extends { result: infer Schema }
  ? Entry extends { answeredInPieces: true }
    ? MayBePacked<SchemaInput<Schema>>
    : SchemaInput<Schema>
  : never
