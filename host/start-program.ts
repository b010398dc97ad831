import { spawn } from 'node:child_process'
import { once } from 'node:events'
import { setTimeout as delay } from 'node:timers/promises'

const patienceMs = 2000

/** Starts a program of the system that lives on without us. One still at work after a moment has succeeded. */
export async function startProgram(program: string, args: readonly string[]): Promise<boolean> {
  try {
    const child = spawn(program, args, { detached: true, stdio: 'ignore' })
    child.unref()
    const [code] = await Promise.race([once(child, 'exit'), delay(patienceMs, [0], { ref: false })])
    return code === 0
  } catch {
    return false // it is missing, or an argument is longer than the system takes
  }
}
