import { Worker } from 'node:worker_threads'
import type { System } from '../system.ts'
import type { deskTasks } from './desk-tasks.ts'

type Tasks = typeof deskTasks
export type DeskTask = keyof Tasks
export type DeskInput<Task extends DeskTask> = Parameters<Tasks[Task]>[0]

export interface DeskRequest {
  readonly task: DeskTask
  readonly input: unknown
}

export type DeskAnswer = { readonly answer: unknown } | { readonly failure: string }

/** Does a task of `desk-tasks.ts` in a process of its own. A refusal has the system's own words. */
export const runInDesk = async <Task extends DeskTask>(
  system: Pick<System, 'desk'>,
  task: Task,
  input: DeskInput<Task>,
  signal: AbortSignal,
): Promise<Awaited<ReturnType<Tasks[Task]>>> =>
  (await system.desk({ task, input }, signal)) as Awaited<ReturnType<Tasks[Task]>>

/** Asks the thread to end its process, and with it the thread. */
export const END = 'end'

/**
 * Each process does one task and ends. Then a spare one can be started, so that nobody waits for that again: on a cheap
 * till it takes a second. A thread starts it, because Windows and its virus scanner hold whoever starts a program.
 */
export function createDesk({ keepsSpare }: { readonly keepsSpare: boolean }): System['desk'] {
  let spare: Worker | undefined

  function keepSpare(): void {
    if (spare) return
    const desk = startDesk()
    const forget = () => {
      if (spare === desk) spare = undefined
    }
    desk.once('exit', forget).once('error', forget)
    // one that waits doesn't keep the application running
    desk.unref()
    spare = desk
  }

  return (request, signal) =>
    new Promise((resolve, reject) => {
      signal.throwIfAborted()
      const desk = spare ?? startDesk()
      spare = undefined
      desk.ref()
      const end = () => desk.postMessage(END)
      signal.addEventListener('abort', end)
      desk.once('message', (reply: DeskAnswer) => {
        if ('answer' in reply) resolve(reply.answer)
        else reject(new Error(reply.failure))
      })
      desk.once('error', reject)
      desk.once('exit', code => {
        signal.removeEventListener('abort', end)
        if (keepsSpare && !signal.aborted) keepSpare()
        // without effect after an answer
        reject(
          signal.aborted ? signal.reason : new Error(`The process for "${request.task}" ended (${code}).`),
        )
      })
      desk.postMessage(request)
    })
}

const startDesk = (): Worker => new Worker(new URL('./start-desk.ts', import.meta.url))
