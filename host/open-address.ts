import { startProgram } from './start-program.ts'
import type { System } from './system.ts'
import { windowsProgram } from './windows-program.ts'

/** Opens an http, https or mailto URL with the system's handler; false on failure and for any other scheme. */
export async function openAddress(system: System, address: string): Promise<boolean> {
  if (!URL.canParse(address)) return false
  const { protocol, href } = new URL(address)
  if (!['http:', 'https:', 'mailto:'].includes(protocol)) return false
  switch (system.platform) {
    case 'win32': {
      const program = windowsProgram(system, 'System32', 'rundll32.exe')
      return startProgram(system, program, ['url.dll,FileProtocolHandler', href])
    }
    case 'darwin':
      return startProgram(system, 'open', [href])
    default:
      return startProgram(system, 'xdg-open', [href])
  }
}
