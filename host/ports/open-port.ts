import { createServer, type Socket } from 'node:net'
import type { OpenPort } from '../desktop-host.ts'
import { isInstalled } from '../folders.ts'
import { lastingRuntime } from './lasting-runtime.ts'
import { listen } from './listen.ts'
import { startListener } from './listener.ts'

/**
 * Windows' firewall knows a program by its path, and every update moves this one: an installed build listens there in a
 * small process whose path stays.
 */
export async function openPort(
  platform: NodeJS.Platform,
  application: string,
  port: number,
  receive: (connection: Socket) => void,
): Promise<OpenPort> {
  if (platform === 'win32' && isInstalled(application)) {
    try {
      return await startListener(await lastingRuntime(application), port, receive)
    } catch (failure) {
      // the folder may be write-protected, or a virus scanner against the copy; a taken port is refused here too
      console.error(
        'No lasting program could open the port: the firewall may ask again after an update.',
        failure,
      )
    }
  }
  return openHere(port, receive)
}

async function openHere(port: number, receive: (connection: Socket) => void): Promise<OpenPort> {
  const server = createServer({ allowHalfOpen: true, noDelay: true }, receive)
  return {
    port: await listen(server, port),
    closed: new Promise(resolve => server.once('close', resolve)),
    close: () => void server.close(),
  }
}
