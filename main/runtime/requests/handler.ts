import type { AuthenticatedUser } from '#contract/access.ts'
import type { ChannelEntry, PayloadOf, ResultOf } from '#contract/channel.ts'
import { type channels, rowOf } from '#contract/channels.ts'
import type { PermissionKey } from '#contract/permissions.ts'
import type { Push } from './request-router.ts'

type Entry = (typeof channels)[keyof typeof channels]
type RequestChannel = Exclude<Entry, { push: true }>['channel']
type EntryOf<Channel> = Extract<Entry, { channel: Channel }>
type Payload<Channel> = PayloadOf<EntryOf<Channel>>

/**
 * What the acting user needs before the operation runs: one permission, several, one that depends on the payload,
 * or just to be signed in. "none" is for requests made before sign-in.
 */
type PermissionRule<Checked = never> =
  PermissionKey | readonly PermissionKey[] | ((payload: Checked) => PermissionKey) | 'any user' | 'none'

type ActingUser<Rule> = Rule extends 'none' ? null : AuthenticatedUser
type Answer<Channel> = EntryOf<Channel> extends { answer: string } ? unknown : ResultOf<EntryOf<Channel>>

/** A row of a subsystem's handler table. */
export interface Handler {
  readonly entry: ChannelEntry
  readonly permission: PermissionRule
  run(payload: unknown, user: AuthenticatedUser | null, push: Push): unknown
  /** Follows a success, once its result is checked. It isn't waited for, and its failure is only logged. */
  afterSuccess?(payload: unknown): unknown
  /** Answers a repeated request from what the first run kept; without it, that is the answer. */
  answerAgain?(payload: unknown, kept: unknown): unknown
}

/** Joins a channel, the permission it needs and the operation that answers it. */
export function handler<Channel extends RequestChannel, Rule extends PermissionRule<Payload<Channel>>>(
  channel: Channel,
  permission: Rule,
  run: (
    payload: Payload<Channel>,
    user: ActingUser<Rule>,
    push: Push,
  ) => Answer<Channel> | Promise<Answer<Channel>>,
  {
    afterSuccess,
    answerAgain,
  }: {
    readonly afterSuccess?: (payload: Payload<Channel>) => unknown
    readonly answerAgain?: (
      payload: Payload<Channel>,
      kept: unknown,
    ) => Answer<Channel> | Promise<Answer<Channel>>
  } = {},
): Handler {
  // safe cast: the payload is parsed with the channel's schema before `run` gets it
  return { entry: rowOf(channel), permission, run, afterSuccess, answerAgain } as unknown as Handler
}
