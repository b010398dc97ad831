import { once } from 'node:events'
import { Worker } from 'node:worker_threads'
import { refusal } from '#contract/domain-error.ts'
import { formMessages } from '#contract/form-messages.ts'
import type { SheetTasks } from './sheet-worker.ts'

/**
 * A thread for one spreadsheet: to read, check or write one can take many seconds, and the till doesn't wait.
 * It does one task at a time.
 */
export class SheetThread {
  readonly #worker = new Worker(new URL('./sheet-worker.ts', import.meta.url))

  async ask<Name extends keyof SheetTasks>(
    name: Name,
    ...input: Parameters<SheetTasks[Name]>
  ): Promise<ReturnType<SheetTasks[Name]>> {
    const answered = once(this.#worker, 'message').catch(refuseTooLarge)
    this.#worker.postMessage([name, ...input])
    const [{ answer, refused }] = await answered
    if (refused !== undefined) throw refusal(refused)
    return answer
  }

  async [Symbol.asyncDispose](): Promise<void> {
    await this.#worker.terminate()
  }
}

function refuseTooLarge(failure: unknown): never {
  const isOutOfMemory =
    failure instanceof Error && 'code' in failure && failure.code === 'ERR_WORKER_OUT_OF_MEMORY'
  throw isOutOfMemory ? refusal(formMessages.fileTooLarge.en) : failure
}
