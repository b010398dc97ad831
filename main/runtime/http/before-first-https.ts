import { recordError } from '../diagnostics/record-error.ts'
import { nowMs } from '../time/clock.ts'

/** A till runs for weeks, and its virus scanner may come later or change its authority. */
const AGAIN_AFTER_MS = 5 * 60_000
const UNKNOWN_AUTHORITY = /SELF_SIGNED|ISSUER_CERT|VERIFY_LEAF/

/**
 * Has the first request over HTTPS call `prepare`, and every request wait until that has ended. It stands in front of
 * `fetch` itself, which all that leaves this process begins with, so that nobody can forget it. After a failure the
 * requests go out all the same. Where the authority of a server stays unknown, it is tried again from time to time.
 */
export function beforeFirstHttps(prepare: () => Promise<void>): void {
  const send = globalThis.fetch
  let preparing: Promise<void> | undefined
  let preparedAt = 0
  let metUnknown = false

  function prepareNow(): Promise<void> {
    preparedAt = nowMs()
    metUnknown = false
    return prepare().catch(failure => void recordError('https', failure))
  }
  globalThis.fetch = async (input, init) => {
    if (!addressOf(input).startsWith('https:')) return send(input, init)
    if (!preparing || (metUnknown && nowMs() - preparedAt >= AGAIN_AFTER_MS)) preparing = prepareNow()
    await endOrAbort(preparing, init?.signal)
    try {
      return await send(input, init)
    } catch (failure) {
      metUnknown ||= isUnknownAuthority(failure)
      throw failure
    }
  }
}

const addressOf = (input: Parameters<typeof fetch>[0]): string =>
  typeof input === 'object' && 'url' in input ? input.url : String(input)

/** An aborted request needn't wait: `fetch` refuses it at once. */
const endOrAbort = (work: Promise<void>, signal: AbortSignal | null | undefined): Promise<void> =>
  signal
    ? Promise.race([work, new Promise<void>(resolve => signal.addEventListener('abort', () => resolve()))])
    : work

function isUnknownAuthority(failure: unknown): boolean {
  const reason = failure instanceof Error ? failure.cause : undefined
  return reason instanceof Error && 'code' in reason && UNKNOWN_AUTHORITY.test(String(reason.code))
}
