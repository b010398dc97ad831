// Runs in a thread, and passes on what the service and the spreadsheet process tell each other.

import { fork } from 'node:child_process'
import { parentPort, workerData } from 'node:worker_threads'
import { END, type ProcessStart } from './process-thread.ts'

const { script, memoryMb }: ProcessStart = workerData
const child = fork(new URL(script), [String(memoryMb)], {
  execArgv: [`--max-old-space-size=${memoryMb}`],
  serialization: 'advanced',
  stdio: ['ignore', 'ignore', 'inherit', 'ipc'],
})
child.on('message', answer => parentPort?.postMessage(answer))
child.on('exit', () => parentPort?.close())
parentPort?.on('message', message => {
  if (message === END) child.kill('SIGKILL')
  else if (child.connected) child.send(message, () => undefined) // what it doesn't get, its exit tells
})
