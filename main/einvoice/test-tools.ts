import { spawnSync } from 'node:child_process'
import type { ZATCAError } from './errors.ts'
import type { Result } from './result.ts'

export const bytes = (hex: string): Buffer => Buffer.from(hex.replaceAll(' ', ''), 'hex')

export function errorOf(result: Result<unknown>): ZATCAError {
  if (result.success) throw new Error('It succeeded, and should have failed')
  return result.error
}

/** All that `openssl` prints: some of its versions tell of a failed check only there. */
export function openssl(args: readonly string[], input: string | Uint8Array): string {
  const { error, status, stdout, stderr } = spawnSync('openssl', args, { input, encoding: 'utf8' })
  if (error) throw error
  if (status !== 0) throw new Error(stderr)
  return stdout + stderr
}
