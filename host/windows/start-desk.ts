// Runs in a thread, and passes on what the application and the desk process tell each other.

import { fork } from 'node:child_process'
import { parentPort } from 'node:worker_threads'
import { END } from './desk.ts'

const child = fork(new URL('./serve-desk.ts', import.meta.url), {
  execArgv: ['--disable-warning=ExperimentalWarning'],
  serialization: 'advanced',
  stdio: ['ignore', 'ignore', 'inherit', 'ipc'],
})
child.on('message', answer => {
  parentPort?.postMessage(answer)
  child.kill()
})
// not "close": another process that was started at the same moment can hold this one's pipe open
child.on('exit', code => process.exit(code ?? 1)) // ends only this thread
parentPort?.on('message', message => {
  if (message === END) child.kill()
  else if (child.connected) child.send(message, () => undefined) // what it doesn't get, its exit tells
})
