import { setTimeout as delay } from 'node:timers/promises'
import type { System } from './system.ts'

const patienceMs = 2000

/** Starts a detached program. If it is still running after a short wait, that counts as success. */
export async function startProgram(
  system: System,
  program: string,
  args: readonly string[],
): Promise<boolean> {
  try {
    const { exitCode } = await system.start({ program, args, detached: true })
    return (await Promise.race([exitCode, delay(patienceMs, 0, { ref: false })])) === 0
  } catch {
    return false // the program is missing, or an argument exceeds the system's limit
  }
}
