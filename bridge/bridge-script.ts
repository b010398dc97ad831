import { createDesktopApi } from './desktop-api.ts'
import { reduceFailure } from './reduce-failure.ts'

/** What the window gives this script, which runs beside the page in a world of its own. */
declare const hostWindow: {
  invoke(channel: string, ...payload: unknown[]): Promise<unknown>
  subscribe(channel: string, listener: (payload: unknown) => void): () => void
  expose(name: string, groups: object): void
}

const api = createDesktopApi(
  (channel, ...payload) => hostWindow.invoke(channel, ...payload).catch(reduceFailure),
  hostWindow.subscribe,
)
hostWindow.expose('desktopApi', api)
