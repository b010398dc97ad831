import { type ChildProcess, fork } from 'node:child_process'
import type { System } from '../system.ts'
import type { deskTasks } from './desk-tasks.ts'

type Tasks = typeof deskTasks
export type DeskTask = keyof Tasks

export interface DeskRequest {
  readonly task: DeskTask
  readonly input: unknown
}

export type DeskAnswer = { readonly answer: unknown } | { readonly failure: string }

/** Does a task of `desk-tasks.ts` in a process of its own. A refusal has the system's own words. */
export const runInDesk = async <Task extends DeskTask>(
  system: Pick<System, 'desk'>,
  task: Task,
  input: Parameters<Tasks[Task]>[0],
  signal: AbortSignal,
): Promise<Awaited<ReturnType<Tasks[Task]>>> =>
  (await system.desk({ task, input }, signal)) as Awaited<ReturnType<Tasks[Task]>>

/**
 * Each process does one task and ends. Then a spare one is started, so that nobody waits for that again: on a cheap till
 * it takes a second.
 */
export function createDesk(): System['desk'] {
  let spare: ChildProcess | undefined

  function keepSpare(): void {
    if (spare) return
    const child = startProcess()
    const forget = () => {
      if (spare === child) spare = undefined
    }
    child.once('exit', forget).once('error', forget)
    // one that waits doesn't keep the application running
    child.unref()
    child.channel?.unref()
    spare = child
  }

  return (request, signal) =>
    new Promise((resolve, reject) => {
      signal.throwIfAborted()
      const child = spare ?? startProcess()
      spare = undefined
      child.ref()
      child.channel?.ref()
      const end = () => void child.kill()
      signal.addEventListener('abort', end)
      child.once('message', (reply: DeskAnswer) => {
        if ('answer' in reply) resolve(reply.answer)
        else reject(new Error(reply.failure))
      })
      child.once('error', reject)
      // not "exit", which can come before the answer
      child.once('close', code => {
        signal.removeEventListener('abort', end)
        if (!signal.aborted) keepSpare()
        // without effect after an answer
        reject(
          signal.aborted ? signal.reason : new Error(`The process for "${request.task}" ended (${code}).`),
        )
      })
      child.send(request)
    })
}

const startProcess = (): ChildProcess =>
  fork(new URL('./serve-desk.ts', import.meta.url), {
    execArgv: ['--disable-warning=ExperimentalWarning'],
    serialization: 'advanced',
    stdio: ['ignore', 'ignore', 'inherit', 'ipc'],
  })
