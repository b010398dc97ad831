import { once } from 'node:events'
import { connect } from 'node:net'
import { switchValue } from '#host/switch-value.ts'

/** The browser says nothing when another one has its debugging port, and tools would attach to that other window. */
export async function warnOfTakenPort(): Promise<void> {
  const port = Number(switchValue(process.argv, '--remote-debugging-port'))
  if (!port) return
  const socket = connect(port, '127.0.0.1')
  const isTaken = await once(socket, 'connect').then(
    () => true,
    () => false,
  )
  socket.destroy()
  if (isTaken)
    console.error(
      `Port ${port} belongs to another program, perhaps to another window: name a free one to attach to this one.`,
    )
}
