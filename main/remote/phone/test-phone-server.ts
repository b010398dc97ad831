import { join } from 'node:path'
import type { PermissionKey } from '#contract/permissions.ts'
import type { DesktopHost, SecureStorage } from '#host/desktop-host.ts'
import { openPort } from '#host/ports/open-port.ts'
import { BackgroundJobs, RequestRouter, registerHandlers } from '#main/runtime/index.ts'
import { temporaryFolder } from '#main/testing/temporary-folder.ts'
import '#main/testing/programming-errors.ts'
import { testClient } from '#main/testing/test-client.ts'
import { phoneHandlers } from './handlers.ts'
import { PosSyncServer, type PosSyncServerInputs } from './pos-sync-server.ts'
import { PosSyncStore } from './pos-sync-store.ts'
import type { ShopViews } from './shop-views.ts'

interface TestPhoneServerOptions extends Partial<PosSyncServerInputs> {
  /** The data folder of an earlier server, for a restart. */
  readonly folder?: string
  readonly secureStorage?: SecureStorage
  readonly permissions?: PermissionKey[]
}

/** As a till that runs from its sources opens it. */
export const openTestPort: DesktopHost['openPort'] = (port, receive) => openPort('linux', '', port, receive)

/** The phone server on a free port, with the requests of the screens and a phone. */
export function testPhoneServer(options: TestPhoneServerOptions = {}) {
  const { folder = temporaryFolder(), secureStorage, ...inputs } = options
  const store = new PosSyncStore(join(folder, 'pos-sync.json'), secureStorage)
  const server = new PosSyncServer({
    live: echoing('live'),
    demo: echoing('demo'),
    jobs: new BackgroundJobs(),
    openPort: openTestPort,
    store,
    port: 0,
    ...inputs,
  })
  return {
    folder,
    server,
    ...screensOf(server, options.permissions),
    /** Without a token it is a phone that isn't paired. */
    phone: (token?: string) => ({
      send: async (method: string, path: string, body?: unknown) => {
        const answer = await fetch(`http://127.0.0.1:${server.port}${path}`, {
          method,
          headers: token ? { 'X-POS-Sync-Token': token } : {},
          ...(body !== undefined && { body: typeof body === 'string' ? body : JSON.stringify(body) }),
        })
        const text = await answer.text()
        return [answer.status, text && JSON.parse(text)]
      },
    }),
    [Symbol.asyncDispose]: () => server.stop(),
  }
}

export function screensOf(
  server: PosSyncServer,
  permissions: PermissionKey[] = ['settings.read', 'settings.manage'],
) {
  const router = new RequestRouter()
  router.resolveActorsWith(() => ({
    id: 'u',
    username: 'owner',
    displayName: 'Owner',
    roles: [],
    permissions,
  }))
  registerHandlers(router, phoneHandlers(server))
  return testClient(router)
}

/** Answers each view with what was asked of it. There is no record "none", and "broken" and "damaged" can't be read. */
export const echoing = (shop: string): ShopViews =>
  new Proxy({} as ShopViews, {
    get:
      (_, view) =>
      async (...asked: unknown[]) => {
        if (asked.includes('broken')) throw new Error('The disk failed')
        if (asked.includes('damaged')) throw Object.assign(new Error('malformed'), { errcode: 11 })
        return asked.includes('none') ? null : { shop, view, asked }
      },
  })
