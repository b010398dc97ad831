import type { Reporter, TestModule } from 'vitest/node'

/** Longer than any test and its hooks may take (`vitest.config.ts`). */
const LIMIT_MS = 10 * 60 * 1000
const ENDING_MS = 60_000

/** Ends a run in which a call of Windows blocks a test's whole process: vitest's own limits don't reach into that. */
export default class EndWhatHangs implements Reporter {
  readonly #running = new Set<string>()
  #timer: NodeJS.Timeout | undefined

  onTestModuleQueued({ moduleId }: Pick<TestModule, 'moduleId'>): void {
    this.#running.add(moduleId)
    this.onTestCaseResult()
  }

  onTestModuleEnd({ moduleId }: Pick<TestModule, 'moduleId'>): void {
    this.#running.delete(moduleId)
    this.onTestCaseResult()
  }

  onTestCaseResult(): void {
    clearTimeout(this.#timer)
    this.#timer = setTimeout(() => {
      console.error(`\nNothing has moved for ten minutes in ${[...this.#running].join(', ')}`)
      process.exit(1)
    }, LIMIT_MS)
  }

  /**
   * Vitest then waits until nobody holds a test's output open. On Wine, a program whose parent ends while it starts it
   * does so for ever.
   */
  onTestRunEnd(): void {
    clearTimeout(this.#timer)
    setTimeout(() => process.exit(), ENDING_MS).unref()
  }
}
