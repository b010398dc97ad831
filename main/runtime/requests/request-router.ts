import { randomUUID } from 'node:crypto'
import type { AuthenticatedUser } from '#contract/access.ts'
import { rowOf } from '#contract/channels.ts'
import type { PermissionKey } from '#contract/permissions.ts'
import {
  type DiagnosticContext,
  recordDiagnostic,
  recordError,
  withDiagnosticContext,
} from '../diagnostics/index.ts'
import { currentWebRequest } from './web-request.ts'

/** One request on its way through the service process. */
export interface RequestCall {
  readonly payload: unknown
  /** The screen's key for this press, if it can be sent again. */
  readonly key?: string
  /** The acting user, read once for each request. */
  actor(): AuthenticatedUser | null
  /** Sends a message to the page that asked; a page that is gone, or a browser, gets none. */
  push(channel: string, payload: unknown): void
}

type RequestListener = (call: RequestCall) => unknown
interface Registered {
  readonly listener: RequestListener
  readonly permissionsFirst: readonly PermissionKey[]
}
export type Push = RequestCall['push']
export type ResolveActor = () => AuthenticatedUser | null

const SLOW_MS = 2000

/**
 * Every request, from the window and from browsers alike, is answered here, by the one listener of its
 * channel. Every call is timed and logged; neither its payload nor its result is.
 */
export class RequestRouter {
  readonly #registered = new Map<string, Registered>()
  #resolveActor: ResolveActor = () => null

  /** A setter, because the access services are built after the first listeners are registered. */
  resolveActorsWith(resolve: ResolveActor): void {
    this.#resolveActor = resolve
  }

  /** Who lacks one of `permissionsFirst` is refused before anything else is looked at. */
  handle(channel: string, listener: RequestListener, permissionsFirst: readonly PermissionKey[] = []): void {
    if (this.answers(channel)) throw new Error(`Two handlers for the channel ${channel}`)
    this.#registered.set(channel, { listener, permissionsFirst })
  }

  remove(channel: string): void {
    this.#registered.delete(channel)
  }

  answers(channel: string): boolean {
    return this.#registered.has(channel)
  }

  permissionsFirst(channel: string): readonly PermissionKey[] {
    return this.#registered.get(channel)?.permissionsFirst ?? []
  }

  async request(channel: string, payload: unknown, push: Push, key?: string): Promise<unknown> {
    const listener = this.#registered.get(channel)?.listener
    if (!listener) throw new Error(`No handler registered for '${channel}'`)
    const context: DiagnosticContext = {
      requestId: randomUUID(),
      operation: channel,
      actorId: null,
      source: currentWebRequest() ? 'cloud' : 'desktop',
    }
    return withDiagnosticContext(context, () =>
      this.#answer(channel, context, actor => listener({ payload, key, actor, push })),
    )
  }

  async #answer(
    channel: string,
    context: DiagnosticContext,
    listen: (actor: RequestCall['actor']) => unknown,
  ): Promise<unknown> {
    const actor = once(this.#resolveActor)
    try {
      context.actorId = actor()?.id ?? null
    } catch {
      // ignored here: `actor()` throws it again for whoever needs the actor
    }
    const quiet = rowOf(channel)?.isQuiet === true
    const start = performance.now()
    if (!quiet) recordDiagnostic('info', 'operation', 'Operation started', { outcome: 'started' })
    try {
      const result = await listen(actor)
      if (channel === 'auth:login') context.actorId = textId(result) ?? context.actorId
      recordEnd(quiet, elapsed(start), reportsFailure(result))
      return result
    } catch (failure) {
      recordError(channel, failure)
      recordDiagnostic('warn', 'operation', 'Operation failed', {
        durationMs: elapsed(start),
        outcome: 'failed',
      })
      throw failure
    }
  }
}

function recordEnd(quiet: boolean, durationMs: number, failed: boolean): void {
  if (failed)
    recordDiagnostic('warn', 'operation', 'Operation reported failure', { durationMs, outcome: 'failed' })
  else if (!quiet || durationMs > SLOW_MS)
    recordDiagnostic(durationMs > SLOW_MS ? 'warn' : 'info', 'operation', 'Operation completed', {
      durationMs,
      outcome: 'ok',
    })
}

const elapsed = (start: number): number => Math.round(performance.now() - start)

const reportsFailure = (result: unknown): boolean =>
  typeof result === 'object' &&
  result !== null &&
  (('ok' in result && result.ok === false) || ('success' in result && result.success === false))

const textId = (result: unknown): string | undefined =>
  typeof result === 'object' && result !== null && 'id' in result && typeof result.id === 'string'
    ? result.id
    : undefined

/** Memoises the first call's result, or its exception. */
function once<Value>(read: () => Value): () => Value {
  let outcome: (() => Value) | undefined
  return () => {
    if (!outcome) {
      try {
        const value = read()
        outcome = () => value
      } catch (failure) {
        outcome = () => {
          throw failure
        }
      }
    }
    return outcome()
  }
}
