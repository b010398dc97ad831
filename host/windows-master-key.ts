import { randomBytes } from 'node:crypto'
import { existsSync, readFileSync, renameSync, writeFileSync } from 'node:fs'
import { runPowerShell } from './powershell.ts'

/** Windows encrypts for the signed-in user but keeps nothing, so the encrypted key lies in a file. */
export function windowsMasterKey(file: string): Buffer | undefined {
  if (existsSync(file)) {
    const answer = protectedData('Unprotect', readFileSync(file, 'utf8'))
    if (answer !== refused) return answer === undefined ? undefined : Buffer.from(answer, 'base64')
    // the folder came from another machine or user: what this key encrypted can't be read here any more
    renameSync(file, `${file}.unreadable`)
  }
  const key = randomBytes(32)
  const secret = protectedData('Protect', key.toString('base64'))
  if (secret === undefined || secret === refused) return undefined
  writeFileSync(file, secret, { mode: 0o600 })
  return key
}

const refused = 'refused'

function protectedData(operation: 'Protect' | 'Unprotect', base64: string): string | undefined {
  const script = `
    Add-Type -AssemblyName System.Security
    $bytes = [Convert]::FromBase64String([Console]::In.ReadLine())
    try { $bytes = [Security.Cryptography.ProtectedData]::${operation}($bytes, $null, 'CurrentUser') }
    catch { '${refused}'; exit 0 }
    [Convert]::ToBase64String($bytes)`
  return runPowerShell(script, {}, `${base64}\n`)
}
