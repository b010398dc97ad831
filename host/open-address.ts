import { openOnWindows } from './open-on-windows.ts'
import { startProgram } from './start-program.ts'
import type { System } from './system.ts'

/** Opens an http, https or mailto URL with the system's handler; false on failure and for any other scheme. */
export async function openAddress(system: System, address: string): Promise<boolean> {
  if (!URL.canParse(address)) return false
  const { protocol, href } = new URL(address)
  if (!['http:', 'https:', 'mailto:'].includes(protocol)) return false
  switch (system.platform) {
    case 'win32':
      return openOnWindows(system, href)
    case 'darwin':
      return startProgram(system, 'open', [href])
    default:
      return startProgram(system, 'xdg-open', [href])
  }
}
