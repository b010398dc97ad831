import type { Command, System } from './system.ts'
import { windowsProgram } from './windows-program.ts'

/** Values reach a script through its environment or its input, never as part of its text. */
type Values = Pick<Command, 'environment' | 'input'>

/**
 * Ends a failing script with exit code 2 and the system's own reason. PowerShell would exit with 1, and wrap the
 * reason in 'Exception calling "Print" with "0" argument(s)'.
 */
export const withPlainErrors = (script: string): string => `try {
  ${script}
} catch {
  [Console]::Error.WriteLine($_.Exception.GetBaseException().Message)
  exit 2
}`

export const powerShell = (system: System, script: string, values: Values): Command => ({
  program: windowsProgram(system, 'System32', 'WindowsPowerShell', 'v1.0', 'powershell.exe'),
  args: [
    '-NoProfile',
    '-NonInteractive',
    '-Command',
    `$ErrorActionPreference = 'Stop'
    try { [Console]::OutputEncoding = [Text.Encoding]::UTF8 } catch { }
    ${script}`,
  ],
  ...values,
})

/** A background process can't take the foreground, so the dialog belongs to an unseen window that stays on top. */
export const inFront = (script: string): string => `Add-Type -AssemblyName System.Windows.Forms
  [Windows.Forms.Application]::EnableVisualStyles()
  $owner = New-Object Windows.Forms.Form -Property @{
    TopMost = $true; ShowInTaskbar = $false; Opacity = 0; StartPosition = 'CenterScreen'
  }
  $owner.Show()
  $owner.Activate()
  ${script}`
