import { spawn } from 'node:child_process'
import { setTimeout as delay } from 'node:timers/promises'

/** Tells the next process that its predecessor may still hold the data folder. */
const relaunched = 'KOLVEN_RELAUNCHED'
const quitPatienceMs = 10_000

export interface LifeCycle {
  readonly isRelaunched: boolean
  onQuit(listener: () => void | Promise<void>): void
  quit(): void
  relaunch(): Promise<never>
}

/** Ends and restarts the process; the quit listeners and `closeWindows` run before either. */
export function createLifeCycle(closeWindows: () => Promise<void>): LifeCycle {
  const isRelaunched = process.env[relaunched] === '1'
  delete process.env[relaunched]
  const listeners: (() => void | Promise<void>)[] = []
  let quitting = false

  async function runListeners(): Promise<void> {
    for (const listener of listeners) {
      try {
        await listener()
      } catch (error) {
        // one part that cannot stop must not keep the others from stopping
        console.error(error)
      }
    }
  }

  async function takeDown(): Promise<void> {
    quitting = true
    await Promise.race([runListeners(), delay(quitPatienceMs)])
    await closeWindows()
  }

  function quit(): void {
    if (!quitting) takeDown().finally(() => process.exit(0))
  }

  async function relaunch(): Promise<never> {
    await takeDown()
    const args = [...process.execArgv, ...process.argv.slice(1)]
    const environment = { ...process.env, [relaunched]: '1' }
    // keeps the process id, so that whoever started the application still waits for it
    if (process.execve) process.execve(process.execPath, [process.execPath, ...args], environment)
    spawn(process.execPath, args, { env: environment, detached: true, stdio: 'ignore' }).unref()
    process.exit(0)
  }

  process.on('SIGINT', quit)
  process.on('SIGTERM', quit)
  return { isRelaunched, onQuit: listener => void listeners.push(listener), quit, relaunch }
}
