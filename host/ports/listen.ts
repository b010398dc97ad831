import { once } from 'node:events'
import type { AddressInfo, Server } from 'node:net'

/** Opens a port to other machines, and returns its number. */
export async function listen(server: Server, port: number): Promise<number> {
  server.listen(port, '0.0.0.0')
  await once(server, 'listening')
  // such as a connection that the system can't accept; unheard, it would end the process
  server.on('error', console.error)
  return (server.address() as AddressInfo).port // a string only for pipes
}
