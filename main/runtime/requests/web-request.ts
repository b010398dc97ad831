import { AsyncLocalStorage } from 'node:async_hooks'

/** What a request that came from a browser brings with it. */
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

/** None on the desktop: a request of the window, a timer, the start. */
export const currentWebRequest = (): WebRequestContext | undefined => current.getStore()

/** Work that goes on after the answer must not act for the browser that asked. */
export const outsideWebRequest = <Result>(work: () => Result): Result => current.exit(work)
