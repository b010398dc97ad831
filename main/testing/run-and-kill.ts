import { spawn } from 'node:child_process'
import { once } from 'node:events'
import { setTimeout as wait } from 'node:timers/promises'
import { endWithTests } from './end-with-tests.ts'
import { outputOf } from './output-of.ts'

/** Runs a script, kills it at a random moment after its first line of output, and returns the lines it had written. */
export async function runAndKill(script: string, withinMs: number, ...args: string[]): Promise<string[]> {
  const child = endWithTests(
    spawn(process.execPath, [script, ...args], { stdio: ['ignore', 'pipe', 'inherit'] }),
  )
  const answers = outputOf(child.stdout)
  await once(child.stdout, 'readable')
  await wait(Math.random() * withinMs)
  child.kill('SIGKILL')
  return (await answers).trim().split('\n')
}
