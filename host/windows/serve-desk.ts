import type { DeskAnswer, DeskRequest } from './desk.ts'
import { deskTasks } from './desk-tasks.ts'

// It is ended from outside: its own exit could overtake the answer.
process.on('message', async ({ task, input }: DeskRequest) => {
  process.send?.(await answerTo(deskTasks[task], input))
})

async function answerTo(task: (input: never) => unknown, input: unknown): Promise<DeskAnswer> {
  try {
    return { answer: await task(input as never) }
  } catch (error) {
    return { failure: error instanceof Error ? error.message : String(error) }
  }
}
