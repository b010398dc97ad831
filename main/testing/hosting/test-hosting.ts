import { randomBytes } from 'node:crypto'
import type { IncomingMessage, ServerResponse } from 'node:http'
import type { Answer } from '../loopback/answer.ts'
import { type ReceivedRequest, TestServer } from '../loopback/test-server.ts'
import { answered, check } from '../platform/platform-call.ts'
import { newSecret } from '../platform/secrets.ts'
import { passOn } from './pass-on.ts'
import { installShop, type ReceivedShop, readReceivedShop } from './received-shop.ts'
import { createTestCertificate } from './test-certificate.ts'

/** A shop that has moved to the hosting. */
interface Workspace {
  /** "/t/<32 hex digits>/" */
  readonly path: string
  readonly url: string
  readonly shop: ReceivedShop
}

/** `await using hosting = await startTestHosting()` */
export async function startTestHosting(): Promise<TestHosting> {
  const hosting = new TestHosting(createTestCertificate())
  await hosting.listening
  return hosting
}

/** The hosting on the loopback. It takes shops in, and passes browsers on to the processes that serve these. */
class TestHosting extends TestServer {
  readonly workspaces: Workspace[] = []
  /** What the central server has issued for the shop's device. */
  readonly device = { deviceId: 'device-1', companyId: 'company-1', apiKey: newSecret() }
  readonly certificateFile: string
  /** By workspace, the port of its process. */
  readonly #ports = new Map<string, PromiseWithResolvers<number>>()

  constructor(certificate: ReturnType<typeof createTestCertificate>) {
    super(certificate)
    this.certificateFile = certificate.file
  }

  /** For a process that is to move here. */
  get environment() {
    return { KOLVEN_WORKSPACE_HOST: new URL(this.url).host, NODE_EXTRA_CA_CERTS: this.certificateFile }
  }

  /** Lays a shop out in a data folder for a hosted process. Serve it with `serve`. */
  install({ shop }: Workspace, folder: string): void {
    installShop(shop, folder)
  }

  /** Passes the workspace's requests on to the process on this port. They wait until then. */
  serve({ path }: Workspace, port: number): void {
    this.#ports.get(path)?.resolve(port)
  }

  protected override takeOver(request: IncomingMessage, response: ServerResponse): boolean {
    const [path = ''] = /^\/t\/[\da-f]{32}\//.exec(request.url ?? '') ?? []
    const port = this.#ports.get(path)
    void port?.promise.then(port => passOn(request, response, port, `/${request.url?.slice(path.length)}`))
    return port !== undefined
  }

  protected override receive(request: ReceivedRequest): ReceivedRequest {
    return request
  }

  protected override answer({ call, headers, body }: ReceivedRequest): Answer {
    check(call === 'POST /api/provision', 'NOT_FOUND', 404)
    check(headers['x-kolvenpos-desktop'] === '1', 'NO_DESKTOP', 403)
    check(headers['x-device-key'] === this.device.apiKey, 'UNKNOWN_DEVICE', 401)
    const shop = readReceivedShop(body)
    const known = this.workspaces.find(each => each.shop.transferId === shop.transferId)
    check(!known || known.shop.snapshot.sha256 === shop.snapshot.sha256, 'OTHER_SNAPSHOT', 409)
    return answered({ url: (known ?? this.#open(shop)).url })
  }

  #open(shop: ReceivedShop): Workspace {
    const path = `/t/${randomBytes(16).toString('hex')}/`
    const workspace = { path, url: this.url + path, shop }
    this.workspaces.push(workspace)
    this.#ports.set(path, Promise.withResolvers())
    return workspace
  }
}

export type { TestHosting }
