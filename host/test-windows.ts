import { win32 } from 'node:path'
import type { StartCommand, System } from './system.ts'

/** A scripted Windows. A test changes its fields, and reads from them what the host did. */
export class TestWindows implements System {
  readonly platform = 'win32'
  readonly path = win32
  readonly home = 'C:\\Users\\نورة'
  readonly environment: NodeJS.ProcessEnv = {}
  readonly ownCommand = {
    program: 'C:\\Till\\node.exe',
    args: ['C:\\Till\\start.ts', '--user-data-dir=E:\\My shop'],
  }

  /** Windows decrypts only for the user that it encrypted for. */
  user = 'noura'
  programs = [this.ownCommand.program]
  /** Queued failures of the next calls that protect a key or open it. */
  readonly faults: Error[] = []
  protections = 0
  /** Queued answers of the next tasks for the desk process; an error is thrown. */
  readonly answers: unknown[] = []
  readonly asked: { task: string; input: unknown }[] = []
  readonly started: StartCommand[] = []
  readonly signals = new Map<NodeJS.Signals, () => void>()
  readonly exitCodes: number[] = []

  readonly isProgram = (file: string): boolean => this.programs.includes(file)

  run(): never {
    throw new Error('The scripted Windows runs no program for its answer.')
  }

  execute(): never {
    return this.run()
  }

  protectForUser(data: Buffer): Buffer {
    this.#countProtection()
    return Buffer.concat([Buffer.from(`${this.user}:`), data.toReversed()])
  }

  unprotectForUser(secret: Buffer): Buffer {
    this.#countProtection()
    const owner = `${this.user}:`
    if (secret.indexOf(owner) !== 0) throw new Error('Key not valid for use in specified state.')
    return Buffer.from(secret.subarray(owner.length).toReversed())
  }

  #countProtection(): void {
    this.protections += 1
    const fault = this.faults.shift()
    if (fault) throw fault
  }

  async start(command: StartCommand) {
    if (!this.isProgram(command.program)) throw new Error(`spawn ${command.program} ENOENT`)
    this.started.push(command)
    return { exitCode: Promise.resolve(0) }
  }

  async desk(request: { task: string; input: unknown }): Promise<unknown> {
    this.asked.push(request)
    const answer = this.answers.shift()
    if (answer instanceof Error) throw answer
    return answer
  }

  replaceProcess(): never {
    throw new TypeError('The feature process.execve is unavailable on the current platform')
  }

  onSignal(signal: NodeJS.Signals, listener: () => void): void {
    this.signals.set(signal, listener)
  }

  // unlike the real one it returns, or it would end the test process
  readonly exit = (code: number) => this.exitCodes.push(code) as never
}
