import type { AuthenticatedUser } from '#contract/access.ts'
import type { ChannelEntry } from '#contract/channel.ts'
import { channels } from '#contract/channels.ts'
import { AuthDomainError } from '#contract/domain-error.ts'
import { recordError } from '../diagnostics/index.ts'
import { ProgrammingError } from '../programming-error.ts'
import { toIpcError } from './boundary.ts'
import type { Handler } from './handler.ts'
import { requirePermission, requireUser } from './permission.ts'
import type { RequestCall, RequestRouter } from './request-router.ts'
import { outsideWebRequest } from './web-request.ts'

/** Registers the handler rows. `onActivity` follows every successful request that can leave something to post. */
export function registerHandlers(
  router: RequestRouter,
  handlers: readonly Handler[],
  onActivity?: () => void,
): void {
  for (const handler of handlers) {
    const { channel } = handler.entry
    router.handle(channel, call => safely(channel, () => answer(handler, call), onActivity))
  }
}

/** Removes the listeners of the table's channels and of e-invoicing; the others marked `outsideTable` stay. */
export function unregisterHandlers(router: RequestRouter): void {
  for (const entry of Object.values<ChannelEntry>(channels))
    if (!entry.outsideTable || entry.channel.startsWith('zatca:')) router.remove(entry.channel)
}

/** Runs the operation, logs unexpected failures, and rethrows every failure as an error payload. */
export async function safely<Result>(
  scope: string,
  operation: () => Result | Promise<Result>,
  onActivity?: () => void,
): Promise<Result> {
  try {
    const result = await operation()
    if (
      onActivity &&
      !/^(accounting|zatca|online-orders|online-site|pos-sync|sync|cloud-workspace):/.test(scope)
    )
      void notify(scope, onActivity)
    return result
  } catch (failure) {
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
  { entry, permission, run, afterSuccess }: Handler,
  call: RequestCall,
): Promise<unknown> {
  if (entry.permissionFirst) actingUser(permission, undefined, call)
  const raw = entry.checkedInSlices || entry.requestCheckedBy === 'handler'
  const payload = raw ? call.payload : entry.request?.parse(call.payload ?? entry.absent)
  const result = await run(payload, actingUser(permission, payload, call), call.push)
  const checked = entry.answer === 'ok' ? { ok: true } : checkedResult(entry, result)
  if (afterSuccess) void notify(entry.channel, () => afterSuccess(payload))
  return checked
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
  for (const key of keys) requirePermission(call.actor(), key)
  return call.actor()
}
