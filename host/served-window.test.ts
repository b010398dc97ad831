/*
 * Opens one window on a local HTTP server and checks which headers reach its page and which
 * navigations go through. Both tests share the window, the spy and the list of requested paths,
 * which are never reset between them.
 */
import { createServer } from 'node:http'
import type { AddressInfo } from 'node:net'
import { afterAll, beforeAll, expect, test, vi } from 'vitest'
import type { HostWindow } from './desktop-host.ts'
import { createTestHost, inPage, windowOptions } from './test-window.ts'

const { host, remove } = createTestHost()
const requested: (string | undefined)[] = []
const server = createServer((request, response) => {
  requested.push(request.url)
  // `other` is read per request, since the port is known only once the server listens.
  if (request.url === '/elsewhere') return response.writeHead(302, { Location: other }).end()
  if (request.url === '/moved') return response.writeHead(302, { Location: '/' }).end()
  response.setHeader('Content-Type', 'text/html')
  // This policy forbids the inline script below, so `ran` exists in the page only if the window's
  // own header took its place.
  response.setHeader('content-security-policy', "default-src 'none'")
  response.setHeader('X-Own', 'kept')
  response.end(`<title>Page</title><script>globalThis.ran = true</script>`)
})
const onLeave = vi.fn()
let address: string
let other: string
let window: HostWindow

beforeAll(async () => {
  // Port 0 has the system pick a free one.
  await new Promise<void>(resolve => server.listen(0, '127.0.0.1', resolve))
  const { port } = server.address() as AddressInfo
  address = `http://127.0.0.1:${port}/`
  // the same server under another name is another origin, and would answer
  other = `http://localhost:${port}/`
  const headers = { 'Content-Security-Policy': "default-src 'self' 'unsafe-inline'" }
  window = await host.openWindow(windowOptions({ address, headers, serve: undefined, onLeave }))
  await window.loaded
})
afterAll(async () => {
  await window.close()
  server.close()
  remove()
})

test("a server's page gets the given headers in place of its own of that name, and keeps the others", async () => {
  const page = await inPage(window, async () => {
    const { headers } = await fetch('/')
    return [headers.get('content-security-policy'), headers.get('x-own'), 'ran' in globalThis]
  })
  expect(page).toEqual(["default-src 'self' 'unsafe-inline'", 'kept', true])
})

test('a redirect within the origin is followed, and one to another origin is blocked without onLeave', async () => {
  // The mark lives in the document's global object and is gone in a new document. That tells a
  // followed redirect to `/` from no navigation at all, as the address is the same in both cases.
  const visit = (path: string) => window.evaluate(`globalThis.visited = true; location.href = '${path}'`)
  const place = () => window.evaluate(`[location.href, 'visited' in globalThis ? 'same page' : 'new page']`)
  await visit('/moved')
  await expect.poll(place).toEqual([address, 'new page'])

  await visit('/elsewhere')
  // Shows that the navigation got as far as the server, so what is blocked is the redirect and not
  // the first request.
  await expect.poll(() => requested).toContain('/elsewhere')
  // the browser delays the script until the pending navigation has ended
  expect(await place()).toEqual([address, 'same page'])
  expect(onLeave).not.toHaveBeenCalled()

  // Going there directly, without a redirect, does report the address to `onLeave`, though the
  // page stays here too.
  await visit(other)
  await expect.poll(() => onLeave).toHaveBeenCalledWith(other)
  expect(await place()).toEqual([address, 'same page'])
})
