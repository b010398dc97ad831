// Listens on a port, and hands each connection to the process that started this one.
import { once } from 'node:events'
import { type AddressInfo, createServer } from 'node:net'

const server = createServer({ pauseOnConnect: true }, socket => process.send?.('connection', socket))
process.once('disconnect', () => process.exit())
server.listen(Number(process.argv[2]), '0.0.0.0')
await once(server, 'listening')
// such as a connection that the system can't accept; unheard, it would end the process
server.on('error', console.error)
process.send?.((server.address() as AddressInfo).port) // a string only for pipes
