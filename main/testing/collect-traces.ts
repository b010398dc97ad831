import { afterEach, beforeEach, vi } from 'vitest'

/** Keeps the e-invoice library's trace lines off the terminal; those of the running test are in the list. */
export function collectTraces(): string[] {
  const lines: string[] = []
  beforeEach(() => {
    lines.length = 0
    vi.spyOn(console, 'error').mockImplementation(line => lines.push(line))
  })
  afterEach(() => vi.restoreAllMocks())
  return lines
}
