import { recordError } from '../diagnostics/record-error.ts'

/**
 * Has the first request over HTTPS call `prepare`, and every request wait until that has ended. It stands in front of
 * `fetch` itself, which all that leaves this process begins with, so that nobody can forget it. After a failure the
 * requests go out all the same, and each has it tried again.
 */
export function beforeFirstHttps(prepare: () => Promise<void>): void {
  const send = globalThis.fetch
  let preparing: Promise<void> | undefined
  let hasFailed = false

  async function prepareOnce(): Promise<void> {
    try {
      await prepare()
    } catch (failure) {
      recordError('https', failure)
      hasFailed = true
      preparing = undefined
    }
  }
  globalThis.fetch = async (input, init) => {
    if (addressOf(input).startsWith('https:')) {
      preparing ??= prepareOnce()
      if (!hasFailed) await endOrAbort(preparing, init?.signal)
    }
    return send(input, init)
  }
}

const addressOf = (input: Parameters<typeof fetch>[0]): string =>
  typeof input === 'object' && 'url' in input ? input.url : String(input)

/** An aborted request needn't wait: `fetch` refuses it at once. */
const endOrAbort = (work: Promise<void>, signal: AbortSignal | null | undefined): Promise<void> =>
  signal
    ? Promise.race([work, new Promise<void>(resolve => signal.addEventListener('abort', () => resolve()))])
    : work
