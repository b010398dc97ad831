import { setTimeout as delay } from 'node:timers/promises'
import type { System } from './system.ts'

const patienceMs = 2000

/** Starts a program of the system that lives on without us. One still at work after a moment has succeeded. */
export async function startProgram(
  system: System,
  program: string,
  args: readonly string[],
): Promise<boolean> {
  try {
    const { exitCode } = await system.start({ program, args, detached: true })
    return (await Promise.race([exitCode, delay(patienceMs, 0, { ref: false })])) === 0
  } catch {
    return false // it is missing, or an argument is longer than the system takes
  }
}
