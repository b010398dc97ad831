/*
 * Serves a folder over HTTP and can spoil an answer between the disk and the network. A test
 * starts the server, may hand a function such as those of `TAMPERING` to `tamperWith`, and from
 * then on each answer passes through it. Disposing of the returned object stops the server.
 */
import { once } from 'node:events'
import { readFileSync } from 'node:fs'
import { createServer } from 'node:http'
import type { AddressInfo } from 'node:net'
import { join } from 'node:path'

/** Changes an answer on its way. One that comes out shorter is cut off: its length was announced. */
type Tamper = (file: string, content: Buffer) => Buffer

/** Serves a feed's folder on the loopback. */
export async function startTestFeed(folder: string) {
  let tamper: Tamper = (_, content) => content
  const server = createServer((request, response) => {
    const name = request.url ?? ''
    const content = readFileSync(join(folder, name))
    const sent = tamper(name, content)
    response.writeHead(200, { 'content-length': content.length })
    // Of a file of 1000 bytes cut to 500, the header announces 1000; the connection is dropped
    // once the 500 are written, so the client sees a broken download.
    response.write(sent, () => (sent.length < content.length ? response.destroy() : response.end()))
  })
  // Port 0 lets the system choose a free one, which is known only once the server listens.
  server.listen(0, '127.0.0.1')
  await once(server, 'listening')
  return {
    address: `http://127.0.0.1:${(server.address() as AddressInfo).port}`,
    tamperWith(change: Tamper) {
      tamper = change
    },
    async [Symbol.asyncDispose]() {
      // `close` waits for open connections, so one that is kept alive would hold up the end of the
      // test.
      server.closeAllConnections()
      await new Promise(resolve => server.close(resolve))
    },
  }
}

/** The faults that an update must not survive. */
export const TAMPERING = {
  'a changed byte': (file, content) => (file.endsWith('.zip') ? withChangedByte(content) : content),
  'a download that is cut off': (file, content) =>
    file.endsWith('.zip') ? content.subarray(0, content.length / 2) : content,
  'a manifest changed after it was signed': (file, content) =>
    file.endsWith('.yml') ? Buffer.from(String(content).replace('size: ', 'size: 1')) : content,
} satisfies Record<string, Tamper>

function withChangedByte(content: Buffer): Buffer {
  const changed = Buffer.from(content)
  const middle = changed.length >> 1
  // Flipping the lowest bit gives a different byte whatever it was: 0x50 becomes 0x51. The length
  // stays, so the announced size still fits and the hash doesn't.
  changed[middle] = (changed[middle] ?? 0) ^ 1
  return changed
}
