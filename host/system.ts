import type { posix } from 'node:path'

/**
 * The operating system as the host sees it. Whatever differs between platforms is asked here and not of
 * `process`, so that a test on Linux can hand in a scripted Windows (`test-windows.ts`).
 */
export interface System {
  readonly platform: NodeJS.Platform
  readonly environment: NodeJS.ProcessEnv
  readonly home: string
  /** Joins and splits paths as this platform writes them. */
  readonly path: typeof posix
  isProgram(file: string): boolean
  /** Runs a program synchronously. */
  run(command: Command, timeoutMs: number): Outcome
  /** Runs a program to its end without blocking. It is ended by `signal`, and with this process. */
  execute(command: Command, signal?: AbortSignal): Promise<Outcome>
  /** Fails when the program can't be started. */
  start(command: StartCommand): Promise<Started>
  /** Has a process of our own do what the system may take long for or crash in. Call it by `runInDesk`. */
  desk(request: { task: string; input: unknown }, signal: AbortSignal): Promise<unknown>
  /** On Windows alone: encrypts for the signed-in user of this computer. */
  protectForUser(data: Buffer): Buffer
  unprotectForUser(secret: Buffer): Buffer

  /** What this process was started with. */
  readonly ownCommand: Command
  /** Runs the command in place of this process, under the same process id. Throws on Windows. */
  replaceProcess(command: Command): never
  onSignal(signal: NodeJS.Signals, listener: () => void): void
  exit(code: number): never
}

export interface Command {
  readonly program: string
  readonly args: readonly string[]
  /** Added to the environment of this process. */
  readonly environment?: Readonly<Record<string, string>>
  readonly input?: string
}

export interface StartCommand extends Command {
  /** The program outlives this process. */
  readonly detached?: boolean
}

export interface Outcome {
  /** The exit code; null when the program is missing, was killed or ran out of time. */
  readonly status: number | null
  readonly stdout: string
  /** Stderr, or the reason why the program didn't finish. */
  readonly stderr: string
}

export interface Started {
  readonly exitCode: Promise<number | null>
}
