import { workerData } from 'node:worker_threads'

// A thread of the spreadsheet process: it goes on watching while a task keeps the main thread busy.

const { memoryMb, servicePid }: { memoryMb: number; servicePid: number } = workerData

setInterval(() => {
  const isOrphaned = process.ppid !== servicePid
  if (isOrphaned || process.memoryUsage.rss() > memoryMb * 1024 ** 2) process.kill(process.pid, 'SIGKILL')
}, 50)
