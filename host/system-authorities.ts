import type { System } from './system.ts'
import { runInDesk } from './windows/desk.ts'

const patienceMs = 30_000

/** Has each new connection of this process trust the system's authorities too. */
export async function trustSystemAuthorities(system: System): Promise<void> {
  // reading them can take long, and all the memory that it needs ends with its process
  const limit = AbortSignal.timeout(patienceMs)
  const further = await runInDesk(system, 'readSystemAuthorities', undefined, limit)
  if (further.length === 0) return
  const { getCACertificates, setDefaultCACertificates } = await import('node:tls')
  setDefaultCACertificates([...getCACertificates(), ...further])
}
