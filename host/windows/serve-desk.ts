import type { DeskAnswer, DeskRequest } from './desk.ts'
import { deskTasks } from './desk-tasks.ts'

process.once('message', async ({ task, input }: DeskRequest) => {
  const answer = await answerTo(deskTasks[task], input)
  process.send?.(answer, () => process.exit())
})

async function answerTo(task: (input: never) => unknown, input: unknown): Promise<DeskAnswer> {
  try {
    return { answer: await task(input as never) }
  } catch (error) {
    return { failure: error instanceof Error ? error.message : String(error) }
  }
}
