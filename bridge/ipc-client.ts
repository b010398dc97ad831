import './without-eval.ts'
import type { ChannelEntry } from '#contract/channel.ts'
import { channels } from '#contract/channels.ts'
import type { DesktopApi } from '#contract/desktop-api.ts'

/** What no screen asks for, and the few groups that are read in another way. */
const LEFT_OUT = [
  'database',
  'diagnostics',
  'app',
  'updates',
  'ai',
  'cloudWorkspace',
  'settings.getZatcaConfiguration',
] as const
type LeftOut = (typeof LEFT_OUT)[number] | 'security'

type Groups = {
  readonly [Group in Exclude<keyof DesktopApi, LeftOut>]: {
    readonly [Member in keyof DesktopApi[Group] as `${Group}.${Member & string}` extends LeftOut
      ? never
      : Member]: DesktopApi[Group][Member]
  }
}

/** The page's desktop API. */
export function getDesktopApi(): DesktopApi {
  if (!globalThis.desktopApi) throw new Error('Secure desktop bridge is unavailable')
  return globalThis.desktopApi
}

/** Through this the screens ask the service process. It finds the desktop API at each call. */
export const ipcClient = {
  getDatabaseStatus: async () => getDesktopApi().database.status(),
  getStorageStatus: async () => getDesktopApi().database.storage(),
  getDiagnostics: async () => getDesktopApi().diagnostics.get(),
  getAppVersion: async () => getDesktopApi().app.getVersion(),
  ...groups(),
}

function groups(): Groups {
  const client: Record<string, Record<string, unknown>> = {}
  const leftOut: readonly string[] = LEFT_OUT
  for (const { api, push } of Object.values<ChannelEntry>(channels)) {
    const [group, member] = api.split('.') as [string, string]
    if (leftOut.includes(group) || leftOut.includes(api)) continue
    const call = (...args: unknown[]) => memberOf(group, member)(...args)
    client[group] ??= {}
    client[group][member] = push ? call : async (...args: unknown[]) => call(...args)
  }
  return client as Groups // the table that its type comes from has just been walked through
}

function memberOf(group: string, member: string): (...args: unknown[]) => unknown {
  const api = getDesktopApi() as unknown as Record<string, Record<string, (...args: unknown[]) => unknown>>
  const operation = api[group]?.[member]
  if (!operation) throw new TypeError(`The desktop API has no ${group}.${member}`)
  return operation
}
