/*
 * Opens ports through `openPort` as if on Windows and talks to them over real connections. One
 * test has a copied runtime listen in a process of its own, the other makes that copy impossible,
 * so that this process has to listen itself. An echo shows that connections work either way.
 */
import { mkdirSync, readdirSync, writeFileSync } from 'node:fs'
import { connect } from 'node:net'
import { join } from 'node:path'
import { text } from 'node:stream/consumers'
import { expect, test, vi } from 'vitest'
import { temporaryFolder } from '#main/testing/temporary-folder.ts'
import { removeOtherRuntimes } from './lasting-runtime.ts'
import { openPort } from './open-port.ts'

function installedVersion(): { shop: string; application: string } {
  const shop = temporaryFolder()
  const application = join(shop, 'versions', '1.0.0')
  mkdirSync(application, { recursive: true })
  writeFileSync(join(application, 'installed.json'), '{}')
  return { shop, application }
}

/** Opens a port that tells each client its address, and then all that it sends. */
const openEcho = (application: string) =>
  openPort('win32', application, 0, connection => {
    connection.write(`${connection.remoteAddress} sent `)
    connection.pipe(connection)
  })
/**
 * `end` closes only the sending half, so the answer can still arrive, and `text` resolves once the
 * other side has ended too.
 */
const send = (port: number, words: string) => text(connect(port, '127.0.0.1').end(words))
/**
 * True while this process itself holds a listening TCP server, which tells the fallback from the
 * separate process.
 */
const listensHere = () => process.getActiveResourcesInfo().includes('TCPServerWrap')

test('on Windows, an installed build listens from a path that no update changes', async () => {
  const { shop, application } = installedVersion()
  const first = await openEcho(application)
  expect(listensHere()).toBe(false)
  expect(readdirSync(join(shop, 'runtime', process.version))).toEqual(['node.exe'])
  const words = 'x'.repeat(200_000)
  expect(await send(first.port, words)).toBe(`127.0.0.1 sent ${words}`)
  first.close()
  // Resolves when the listening process has exited, so the next connection must be refused.
  await first.closed
  await expect(send(first.port, '')).rejects.toThrow('ECONNREFUSED')

  mkdirSync(join(shop, 'runtime', 'v1.0.0'))
  await removeOtherRuntimes(join(shop, 'versions'))
  expect(readdirSync(join(shop, 'runtime'))).toEqual([process.version])
})

test('where that path can not be written, the port opens all the same', async () => {
  const { shop, application } = installedVersion()
  // A plain file where the folder should be makes `mkdir` fail, so `openPort` logs the failure and
  // listens here.
  writeFileSync(join(shop, 'runtime'), '')
  const log = vi.spyOn(console, 'error').mockReturnValue()
  const open = await openEcho(application)
  expect(listensHere()).toBe(true)
  expect(log).toHaveBeenCalledWith(expect.stringContaining('firewall'), expect.any(Error))
  expect(await send(open.port, 'hello')).toBe('127.0.0.1 sent hello')
  open.close()
  await open.closed
})
