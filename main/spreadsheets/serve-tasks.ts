import { flushCompileCache } from 'node:module'
import { Worker } from 'node:worker_threads'
import type { Label } from '#common/label.ts'
import { AuthDomainError } from '#contract/domain-error.ts'

/** What a spreadsheet process can be asked for, by name. */
export type SheetTasks = Readonly<Record<string, (...input: never[]) => unknown>>
export type SheetAnswer<Answer = unknown> = { answer: Answer } | { refused: Label } | { failure: unknown }

/** The script of a spreadsheet process ends with this: it answers the service until that ends it. */
export function serveTasks<Name extends string>(tasks: Readonly<Record<Name, SheetTasks[string]>>): void {
  function answerTo([name, ...input]: [Name, ...never[]]): SheetAnswer {
    try {
      return { answer: tasks[name](...input) }
    } catch (failure) {
      return failure instanceof AuthDomainError ? { refused: failure.label } : { failure }
    }
  }

  flushCompileCache() // Node would write it at the exit, which a killed process never reaches
  const workerData = { memoryMb: Number(process.argv[2]), servicePid: process.ppid }
  new Worker(new URL('./sheet-guard.ts', import.meta.url), { workerData, execArgv: [] }).unref()
  process.on('message', (task: Parameters<typeof answerTo>[0]) => process.send?.(answerTo(task)))
  process.send?.('started')
}
