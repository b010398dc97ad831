// Listens on a port, and hands each connection to the process that started this one.
import { createServer } from 'node:net'
import { listen } from './listen.ts'

const server = createServer({ pauseOnConnect: true }, socket => process.send?.('connection', socket))
process.once('disconnect', () => process.exit())
process.send?.(await listen(server, Number(process.argv[2])))
