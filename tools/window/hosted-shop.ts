import { once } from 'node:events'
import { type AddressInfo, createServer } from 'node:net'
import { eventually, NotYet } from './eventually.ts'
import { type OpenBrowser, openBrowser } from './open-browser.ts'
import type { Page } from './page.ts'
import { type Start, startServiceProcess } from './service-process.ts'
import { stockShelves } from './small-shop.ts'

const ORIGIN = 'https://shop.example'

/** The hosted shop's first administrator. */
export const ADMINISTRATOR = { username: 'owner', password: 'twelve-chars-long' }

interface HostedStart extends Start {
  /** Under which browsers know the shop. */
  readonly origin?: string
}

interface HostedShop extends AsyncDisposable {
  /** On the loopback, where a proxy of its own passes requests on. */
  readonly port: number
  /** Each browser has cookies of its own. */
  openBrowser(): Promise<OpenBrowser>
}

/** Starts the application in hosted mode: no window, served to browsers. */
export async function startHostedShop(start: HostedStart): Promise<HostedShop> {
  const { folder, origin = ORIGIN, environment } = start
  const port = await freePort()
  const service = startServiceProcess({
    folder,
    environment: {
      KOLVEN_CLOUD: '1',
      KOLVEN_PORT: String(port),
      KOLVEN_PUBLIC_ORIGIN: origin,
      KOLVEN_TENANT_ID: 'shop',
      KOLVEN_ADMIN_USER: ADMINISTRATOR.username,
      KOLVEN_ADMIN_PASSWORD: ADMINISTRATOR.password,
      ...environment,
    },
  })
  const reach = () =>
    fetch(`http://127.0.0.1:${port}`).catch(() => {
      throw new NotYet('The hosted shop does not answer')
    })
  await service.whileRunning(eventually(reach))
  return {
    port,
    openBrowser: () => openBrowser(`${origin}/`, port),
    [Symbol.asyncDispose]: service.stop,
  }
}

/** The administrator's page, signed in without typing, in a shop with goods to sell. */
export async function stockedPage({ page }: OpenBrowser): Promise<Page> {
  await page.find('button', 'تسجيل الدخول')
  await page.evaluate(`desktopApi.auth.login(${JSON.stringify(ADMINISTRATOR)})`)
  await stockShelves(page)
  return page
}

export async function freePort(): Promise<number> {
  const server = createServer().listen(0, '127.0.0.1')
  await once(server, 'listening')
  const { port } = server.address() as AddressInfo // a string only for pipes
  server.close()
  await once(server, 'close')
  return port
}
