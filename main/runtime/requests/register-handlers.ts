/*
 * Binds handlers to their channels on the router and takes a request through the steps around its
 * run: permission, payload, the run itself or the handling of a repeatable key, then the result.
 * `safely` encloses these steps, so a refusal, a bad payload and a broken result all leave through
 * `toIpcError`. Hooks that follow a success go through `notify`, which logs their failures and
 * doesn't pass them on.
 */
import type { AuthenticatedUser } from '#contract/access.ts'
import type { ChannelEntry } from '#contract/channel.ts'
import { channels } from '#contract/channels.ts'
import { AuthDomainError, refusal } from '#contract/domain-error.ts'
import { failureMessages } from '#contract/messages/failure-messages.ts'
import type { PermissionKey } from '#contract/permissions.ts'
import { recordError } from '../diagnostics/index.ts'
import { ProgrammingError } from '../programming-error.ts'
import type { AnsweredRequests } from './answered-requests.ts'
import { toIpcError } from './boundary.ts'
import type { Handler } from './handler.ts'
import { requirePermission, requireUser } from './permission.ts'
import type { RequestCall, RequestRouter } from './request-router.ts'
import { outsideWebRequest } from './web-request.ts'

interface Options {
  /** Follows every successful request that can leave something to post. */
  readonly onActivity?: () => void
  /** Answers the requests that come again; without it, none may carry a key. */
  readonly answered?: AnsweredRequests
}

export function registerHandlers(
  router: RequestRouter,
  handlers: readonly Handler[],
  { onActivity, answered }: Options = {},
): void {
  for (const handler of handlers) {
    const { channel, does, leavesNothingToPost, permissionFirst } = handler.entry
    // A channel that reads, or one that writes but leaves nothing to post, gets no hook at all.
    const whenDone = does === 'writes' && !leavesNothingToPost ? onActivity : undefined
    router.handle(
      channel,
      call => safely(channel, () => answer(handler, call, answered), whenDone),
      permissionFirst && fixedPermissions(handler.permission),
    )
  }
}

/**
 * A rule that is a function needs the payload, so it gives the router no key to check beforehand.
 * `flat` lets a single key and a list of keys both come out as a list.
 */
const fixedPermissions = (rule: Handler['permission']): readonly PermissionKey[] =>
  typeof rule === 'function' || rule === 'none' || rule === 'any user' ? [] : [rule].flat()

/**
 * Goes by the channel table and not by what was registered. The router refuses a second listener
 * for a channel, so the old ones must be removed before others are registered.
 */
export function unregisterHandlers(router: RequestRouter): void {
  for (const entry of Object.values<ChannelEntry>(channels))
    if (!entry.answersToTheEnd) router.remove(entry.channel)
}

/** Runs the operation, logs unexpected failures, and rethrows every failure as an error payload. */
export async function safely<Result>(
  scope: string,
  operation: () => Result | Promise<Result>,
  onActivity?: () => void,
): Promise<Result> {
  try {
    const result = await operation()
    // Not awaited, so that the answer doesn't wait for the hook; `notify` catches its failures, so
    // none is left unhandled.
    if (onActivity) void notify(scope, onActivity)
    return result
  } catch (failure) {
    // An `AuthDomainError` is an expected refusal and isn't logged here.
    if (!(failure instanceof AuthDomainError)) recordError(scope, failure)
    throw toIpcError(failure)
  }
}

async function notify(scope: string, hook: () => unknown): Promise<void> {
  try {
    await outsideWebRequest(hook)
  } catch (failure) {
    recordError(scope, failure) // the request itself has succeeded
  }
}

async function answer(
  { entry, permission, run, afterSuccess, answerAgain }: Handler,
  call: RequestCall,
  answered: AnsweredRequests | undefined,
): Promise<unknown> {
  // Lets a user without the permission fail before learning what is wrong with the payload. The
  // payload isn't parsed yet, hence `undefined`.
  if (entry.permissionFirst) actingUser(permission, undefined, call)
  const raw = entry.checkedInSlices || entry.requestCheckedBy === 'handler'
  // A null or undefined payload is replaced by the entry's `absent` value before parsing. Without
  // a request schema the handler gets `undefined`, whatever was sent.
  const payload = raw ? call.payload : entry.request?.parse(call.payload ?? entry.absent)
  // Now with the parsed payload, from which a rule that is a function picks its key.
  const user = actingUser(permission, payload, call)
  const carryOut = () => run(payload, user, call.push)
  const again = answerAgain && ((kept: unknown) => answerAgain(payload, kept))
  const result = await (call.key === undefined
    ? carryOut()
    : answerOnce(entry, user, call, answered, carryOut, again))
  const checked = entry.answer === 'ok' ? { ok: true } : checkedResult(entry, result)
  // Comes after the result check, so a result that breaks its schema doesn't set it off.
  if (afterSuccess) void notify(entry.channel, () => afterSuccess(payload))
  return checked
}

function answerOnce(
  { channel, takesKey }: ChannelEntry,
  user: AuthenticatedUser | null,
  { key = '', payload }: RequestCall,
  answered: AnsweredRequests | undefined,
  carryOut: () => unknown,
  answerAgain: ((kept: unknown) => unknown) | undefined,
): Promise<unknown> {
  // The key is handed on together with the user's id, so a channel that asks for no user can't
  // take one.
  if (!takesKey || !user || !answered) throw refusal(failureMessages.requestKeyInvalid)
  return answered.answer({ key, userId: user.id, channel, payload }, carryOut, answerAgain)
}

function checkedResult({ channel, result: schema }: ChannelEntry, result: unknown): unknown {
  if (!schema) return result
  const { success, data, error } = schema.safeParse(result)
  if (success) return data
  const [issue] = error.issues
  throw new ProgrammingError(
    `The result of ${channel} breaks its schema at "${issue?.path.join('.')}": ${issue?.message}`,
  )
}

function actingUser(
  permission: Handler['permission'],
  payload: unknown,
  call: RequestCall,
): AuthenticatedUser | null {
  if (permission === 'none') return null
  if (permission === 'any user') return requireUser(call.actor())
  const keys = typeof permission === 'function' ? [permission(payload as never)] : [permission].flat()
  // The user must hold each key of a list, not just one of them.
  for (const key of keys) requirePermission(call.actor(), key)
  return call.actor()
}
