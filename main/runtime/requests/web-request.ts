import { AsyncLocalStorage } from 'node:async_hooks'

/** The context of a request that came from a browser. */
export interface WebRequestContext {
  /** SHA-256 of the session token in the request's cookie. */
  tokenHash: string | undefined
  readonly deviceLabel: string
  /** Sets the session cookie of the answer, or clears it when given none. */
  setSessionToken(token?: string): void
}

const current = new AsyncLocalStorage<WebRequestContext>()

export const runInWebRequest = <Result>(context: WebRequestContext, work: () => Result): Result =>
  current.run(context, work)

/** Undefined outside a browser's request: in the desktop window, a timer, or start-up. */
export const currentWebRequest = (): WebRequestContext | undefined => current.getStore()

/** For work that outlives the response: it must not run under the browser's session. */
export const outsideWebRequest = <Result>(work: () => Result): Result => current.exit(work)
