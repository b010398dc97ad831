import { setTimeout as delay } from 'node:timers/promises'
import type { Command, System } from './system.ts'

/** Tells the next process that its predecessor may still hold the data folder. */
const relaunched = 'KOLVEN_RELAUNCHED'
const quitPatienceMs = 10_000
/** SIGHUP is a closed terminal, SIGBREAK is Ctrl+Break on Windows. */
const quitSignals = ['SIGINT', 'SIGTERM', 'SIGHUP', 'SIGBREAK'] as const

interface LifeCycle {
  readonly isRelaunched: boolean
  onQuit(listener: () => void | Promise<void>): void
  quit(): void
  relaunch(): Promise<never>
}

/** Ends the process, or restarts it with `ownCommand`; the quit listeners and `closeWindows` run before either. */
export function createLifeCycle(
  system: System,
  ownCommand: Command,
  closeWindows: () => Promise<void>,
): LifeCycle {
  const isRelaunched = system.environment[relaunched] === '1'
  delete system.environment[relaunched]
  const listeners: (() => void | Promise<void>)[] = []
  let quitting = false
  let wasSignalled = false

  async function runListeners(): Promise<void> {
    for (const listener of listeners) {
      try {
        await listener()
      } catch (error) {
        // a failing listener must not keep the others from running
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
    if (!quitting) void takeDown().finally(() => system.exit(0))
  }

  async function relaunch(): Promise<never> {
    await takeDown()
    // whoever sent the signal waits for this process to end
    if (wasSignalled) return system.exit(0)
    const successor = { ...ownCommand, environment: { [relaunched]: '1' } }
    try {
      // execve keeps the process id, so the parent process keeps waiting for it
      if (system.platform !== 'win32') system.replaceProcess(successor)
      await system.start({ ...successor, detached: true })
    } catch (error) {
      // exit anyway: a process without a window must not keep the instance lock
      console.error('The application could not start itself again.', error)
      return system.exit(1)
    }
    return system.exit(0)
  }

  for (const signal of quitSignals)
    system.onSignal(signal, () => {
      wasSignalled = true
      quit()
    })
  return { isRelaunched, onQuit: listener => void listeners.push(listener), quit, relaunch }
}
