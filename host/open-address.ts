import { openWithSystem } from './open-with-system.ts'
import type { System } from './system.ts'

/** Opens an http, https or mailto URL with the system's handler; false on failure and for any other scheme. */
export async function openAddress(system: System, address: string): Promise<boolean> {
  if (!URL.canParse(address)) return false
  const { protocol, href } = new URL(address)
  return ['http:', 'https:', 'mailto:'].includes(protocol) && openWithSystem(system, href)
}
