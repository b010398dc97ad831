import { afterEach, beforeEach, vi } from 'vitest'

/** Switches the e-invoice library's trace on; the lines of the running test are in the list. */
export function collectTraces(): string[] {
  const lines: string[] = []
  beforeEach(() => {
    lines.length = 0
    vi.stubEnv('KOLVEN_EINVOICE_TRACE', 'on')
    vi.spyOn(console, 'error').mockImplementation(line => lines.push(line))
  })
  afterEach(() => {
    vi.unstubAllEnvs()
    vi.restoreAllMocks()
  })
  return lines
}
