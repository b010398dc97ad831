import { spawnSync } from 'node:child_process'

const timeout = 10_000

/**
 * Runs a fixed script and gives back its output, or nothing when it fails. Values reach the script through
 * its environment or its input, never as part of its text.
 */
export function runPowerShell(
  script: string,
  environment: Readonly<Record<string, string>> = {},
  input = '',
): string | undefined {
  const { status, stdout } = spawnSync('powershell.exe', powerShellArguments(script), {
    env: { ...process.env, ...environment },
    input,
    timeout,
    encoding: 'utf8',
    windowsHide: true,
  })
  return status === 0 ? stdout.trim() : undefined
}

export const powerShellArguments = (script: string): string[] => [
  '-NoProfile',
  '-NonInteractive',
  '-Command',
  `$ErrorActionPreference = 'Stop'
  try { [Console]::OutputEncoding = [Text.Encoding]::UTF8 } catch { }
  ${script}`,
]
