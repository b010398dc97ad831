import { Worker } from 'node:worker_threads'

export interface ProcessStart {
  readonly script: string
  readonly memoryMb: number
}
/** Asks the thread to end its process, and with it the thread. */
export const END = 'end'

/**
 * A thread that starts the process: Linux copies the page tables of the service for it, and whoever starts a process waits
 * for that. The till would, for up to 60 ms.
 */
export const startInThread = (workerData: ProcessStart): Worker =>
  new Worker(new URL('./start-process.ts', import.meta.url), { workerData })
