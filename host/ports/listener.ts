import { fork } from 'node:child_process'
import { Socket } from 'node:net'
import type { OpenPort } from '../desktop-host.ts'

/** Opens a port in a process of its own, which hands its connections over. Rejects when it can't. */
export function startListener(
  runtime: string,
  port: number,
  receive: (connection: Socket) => void,
): Promise<OpenPort> {
  return new Promise((resolve, reject) => {
    const listener = fork(new URL('./serve-port.ts', import.meta.url), [String(port)], {
      execPath: runtime,
      execArgv: [],
      stdio: ['ignore', 'ignore', 'inherit', 'ipc'],
    })
    const closed = new Promise<void>(end => listener.once('exit', () => end()))
    const close = () => void listener.kill()
    listener.on('message', (message, connection) => {
      if (typeof message === 'number') resolve({ port: message, closed, close })
      // undefined when the other side has gone already
      if (!(connection instanceof Socket)) return
      connection.allowHalfOpen = true
      connection.setNoDelay()
      receive(connection)
    })
    listener.once('error', reject)
    // without effect once the port is open
    listener.once('exit', code => reject(new Error(`The process for port ${port} ended (${code}).`)))
  })
}
