import { execFile, spawn, spawnSync } from 'node:child_process'
import { once } from 'node:events'
import { accessSync, constants, statSync } from 'node:fs'
import { homedir } from 'node:os'
import path from 'node:path'
import type { Command, Outcome, StartCommand, Started, System } from './system.ts'
import { createDesk } from './windows/desk.ts'
import { protectForUser, unprotectForUser } from './windows/protect-key.ts'

/** The system that this process runs on. */
export const thisSystem: System = {
  platform: process.platform,
  environment: process.env,
  get home() {
    return homedir()
  },
  path,
  isProgram,
  run,
  execute,
  start,
  // Windows alone shows its dialogs and prints there
  desk: createDesk({ keepsSpare: process.platform === 'win32' }),
  protectForUser,
  unprotectForUser,
  get ownCommand() {
    return { program: process.execPath, args: [...process.execArgv, ...process.argv.slice(1)] }
  },
  replaceProcess(command) {
    if (!process.execve) throw new Error('This system cannot replace a process.')
    return process.execve(command.program, [command.program, ...command.args], environmentOf(command))
  },
  onSignal: (signal, listener) => void process.on(signal, listener),
  exit: code => process.exit(code),
}

const environmentOf = ({ environment }: Command) => ({ ...process.env, ...environment })

function isProgram(file: string): boolean {
  try {
    accessSync(file, constants.X_OK)
    return statSync(file).isFile() // a folder passes the access check too
  } catch {
    return false // missing, or not executable by this user
  }
}

function run(command: Command, timeout: number): Outcome {
  const { status, stdout, stderr, error } = spawnSync(command.program, command.args, {
    env: environmentOf(command),
    input: command.input,
    timeout,
    encoding: 'utf8',
    windowsHide: true,
  })
  return { status, stdout: stdout ?? '', stderr: stderr || (error?.message ?? '') }
}

function execute(command: Command, signal?: AbortSignal): Promise<Outcome> {
  return new Promise<Outcome>(resolve => {
    const options = { env: environmentOf(command), signal, windowsHide: true }
    const child = execFile(command.program, command.args, options, (error, stdout, stderr) => {
      process.off('exit', end)
      const code = error ? error.code : 0 // a text when the program couldn't be started
      const status = typeof code === 'number' ? code : null
      resolve({ status, stdout, stderr: stderr || (status === null ? (error?.message ?? '') : '') })
    })
    const end = () => void child.kill()
    process.on('exit', end)
    child.stdin?.on('error', () => undefined).end(command.input)
  }).catch(notStarted)
}

/** Some failures to start are thrown at once, such as an argument that holds a NUL character. */
const notStarted = (error: Error): Outcome => ({ status: null, stdout: '', stderr: error.message })

async function start(command: StartCommand): Promise<Started> {
  const { program, args, input, detached = false } = command
  const child = spawn(program, args, {
    env: environmentOf(command),
    stdio: [input === undefined ? 'ignore' : 'pipe', 'ignore', 'ignore'],
    detached,
    // hides a console; a detached program has none, and its first window would be hidden instead
    windowsHide: !detached,
  })
  if (detached) child.unref()
  // a program may end without reading its input
  child.stdin?.on('error', () => undefined).end(input)
  const exitCode = new Promise<number | null>(resolve => child.once('exit', resolve))
  await once(child, 'spawn')
  return { exitCode }
}
