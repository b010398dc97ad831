import type { DesktopApi } from '#contract/desktop-api.ts'
import { toAuthError } from './boundary-errors.ts'
import { announceSignedOut } from './signed-out.ts'

/** Members that no screen calls, or that the screens reach in another way. */
type LeftOut =
  'security' | 'database' | 'diagnostics' | 'app' | 'updates' | 'ai' | 'settings.getZatcaConfiguration'

type Groups = {
  readonly [Group in Exclude<keyof DesktopApi, LeftOut>]: {
    readonly [Member in keyof DesktopApi[Group] as `${Group}.${Member & string}` extends LeftOut
      ? never
      : Member]: WithKey<DesktopApi[Group][Member]>
  }
}

/** A request key is the screens' duty, though others may do without. */
type WithKey<Operation> = Operation extends (...args: infer Args) => infer Answer
  ? 2 extends Args['length']
    ? (...args: Required<Args>) => Answer
    : Operation
  : Operation

/** The page's desktop API. */
function getDesktopApi(): DesktopApi {
  if (!globalThis.desktopApi) throw new Error('Secure desktop bridge is unavailable')
  return globalThis.desktopApi
}

const shortcuts = {
  getDatabaseStatus: async () => getDesktopApi().database.status(),
  getStorageStatus: async () => getDesktopApi().database.storage(),
  getDiagnostics: async () => getDesktopApi().diagnostics.get(),
  getAppVersion: async () => getDesktopApi().app.getVersion(),
}

/**
 * The screens' client for the service process. It looks up the desktop API at each call, and takes its groups and
 * members from the type alone, so that the page needn't load the channel table with its schemas.
 */
export const ipcClient = madeOnDemand(shortcuts, group =>
  madeOnDemand({}, member => forwardTo(group, member)),
) as typeof shortcuts & Groups

/** A proxy that creates missing members on first use and caches them. */
function madeOnDemand(known: Record<string, unknown>, make: (name: string) => unknown): object {
  return new Proxy(known, {
    get(_, name: string) {
      known[name] ??= make(name)
      return known[name]
    },
  })
}

function forwardTo(group: string, member: string): (...args: unknown[]) => unknown {
  return (...args) => {
    try {
      const api = getDesktopApi() as unknown as Record<string, Record<string, unknown>>
      const operation = api[group]?.[member]
      if (typeof operation !== 'function') throw new TypeError(`The desktop API has no ${group}.${member}`)
      const answer = operation(...args)
      Promise.resolve(answer).catch(noticeEndedSession)
      return answer
    } catch (failure) {
      return Promise.reject(failure)
    }
  }
}

function noticeEndedSession(failure: unknown): void {
  if (toAuthError(failure).code === 'AUTH_SESSION_EXPIRED') announceSignedOut()
}
