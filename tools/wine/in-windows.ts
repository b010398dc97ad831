import { spawn } from 'node:child_process'
import { windowsCommand } from './windows-command.ts'

// Runs a program of Windows, with the input and output of this process.
const { NODE_COMPILE_CACHE = '' } = process.env
const [program = '', ...args] = windowsCommand(process.argv.slice(2), { NODE_COMPILE_CACHE })
spawn(program, args, { stdio: 'inherit' }).on('exit', code => process.exit(code ?? 1))
