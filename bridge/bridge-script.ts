import { createDesktopApi } from './desktop-api.ts'
import { reduceFailure } from './reduce-failure.ts'

/** Provided by the host to this script, which runs in an isolated world beside the page. */
declare const hostWindow: {
  invoke(channel: string, ...args: unknown[]): Promise<unknown>
  subscribe(channel: string, listener: (payload: unknown) => void): () => void
  expose(name: string, groups: object): void
}

const api = createDesktopApi(
  ({ channel }, ...args) => hostWindow.invoke(channel, ...args).catch(reduceFailure),
  hostWindow.subscribe,
)
hostWindow.expose('desktopApi', api)
