import { spawn } from 'node:child_process'
import { once } from 'node:events'
import { root } from '../root.ts'

/** Runs a command and returns what it wrote, for those that run beside others. */
export async function runQuietly([program = '', ...args]: readonly string[]): Promise<{
  code: number | null
  output: string
}> {
  const child = spawn(program, args, { cwd: root, stdio: ['ignore', 'pipe', 'pipe'] })
  const output: Buffer[] = []
  for (const stream of [child.stdout, child.stderr]) stream.on('data', part => output.push(part))
  const [code] = await once(child, 'close')
  return { code, output: Buffer.concat(output).toString() }
}
