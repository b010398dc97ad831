import { flushCompileCache } from 'node:module'
import { workerData } from 'node:worker_threads'

// A watchdog thread of the spreadsheet process: it keeps running while a task blocks the main thread.

const { memoryMb, servicePid }: { memoryMb: number; servicePid: number } = workerData

setInterval(() => {
  const isOrphaned = process.ppid !== servicePid
  if (isOrphaned || process.memoryUsage.rss() > memoryMb * 1024 ** 2) process.kill(process.pid, 'SIGKILL')
}, 50)

flushCompileCache() // each thread has its own, see serve-tasks.ts
