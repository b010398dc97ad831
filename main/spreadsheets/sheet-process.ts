import { once } from 'node:events'
import type { Worker } from 'node:worker_threads'
import { refusal } from '#contract/domain-error.ts'
import { fileMessages } from '#contract/messages/file-messages.ts'
import { MAX_FILE_BASE64_LENGTH } from '#contract/product-import.ts'
import { END, startInThread } from './process-thread.ts'
import type { SheetAnswer, SheetTasks } from './serve-tasks.ts'

export interface SheetLimits {
  readonly memoryMb: number
  /** For each task. */
  readonly deadlineMs: number
}

/** The largest real workbook (37 MB) takes 2.2 GB and 35 seconds. A small file gets less, whatever it unpacks to. */
export function limitsFor(base64Length: number): SheetLimits {
  const fileMb = (base64Length * 0.75) / 1e6
  return { memoryMb: Math.round(1000 + 50 * fileMb), deadlineMs: Math.round(30_000 + 6000 * fileMb) }
}

/**
 * A process for one spreadsheet: to read, check or write one can take many seconds, and the till doesn't wait.
 * Not a thread: a thread's memory limit doesn't count buffers, and a large array that passes it aborts the service.
 * It does one task at a time, of those that its script hands to `serveTasks`.
 */
export class SheetProcess<Tasks extends SheetTasks> {
  readonly #thread: Worker
  readonly #deadlineMs: number
  readonly #end = new AbortController()
  readonly #started: Promise<unknown>

  constructor(script: URL, { memoryMb, deadlineMs }: SheetLimits = limitsFor(MAX_FILE_BASE64_LENGTH)) {
    this.#deadlineMs = deadlineMs
    this.#thread = startInThread({ script: script.href, memoryMb })
    this.#thread.on('exit', () => this.#end.abort()).on('error', failure => this.#end.abort(failure))
    this.#started = this.#nextMessage(cause => new Error('The spreadsheet process did not start', { cause }))
  }

  async ask<Name extends keyof Tasks>(
    name: Name,
    ...input: Parameters<Tasks[Name]>
  ): Promise<ReturnType<Tasks[Name]>> {
    await this.#started
    let isLate = false
    const deadline = setTimeout(() => {
      isLate = true
      this.#thread.postMessage(END)
    }, this.#deadlineMs)
    try {
      this.#thread.postMessage([name, ...input])
      // the child reports its own errors as replies, so an exit means that it hit a limit
      const reply = await this.#nextMessage<SheetAnswer<ReturnType<Tasks[Name]>>>(() =>
        refusal(isLate ? fileMessages.fileTooSlow : fileMessages.fileNeedsTooMuchMemory),
      )
      if ('answer' in reply) return reply.answer
      throw 'refused' in reply ? refusal(reply.refused) : reply.failure
    } finally {
      clearTimeout(deadline)
    }
  }

  async [Symbol.asyncDispose](): Promise<void> {
    this.#thread.postMessage(END)
    if (!this.#end.signal.aborted) await once(this.#end.signal, 'abort')
  }

  async #nextMessage<Message>(failureAtEnd: (cause: unknown) => Error): Promise<Message> {
    const [message] = await once(this.#thread, 'message', { signal: this.#end.signal }).catch(cause => {
      throw failureAtEnd(cause)
    })
    return message
  }
}
