import { statSync } from 'node:fs'
import { expect } from 'vitest'

/** No other user of the machine may use these. Windows keeps its users apart by itself, and shows no such rights. */
export function expectPrivate(...paths: string[]): void {
  if (process.platform === 'win32') return
  for (const path of paths) {
    const found = statSync(path)
    expect(found.mode & 0o777, path).toBe(found.isDirectory() ? 0o700 : 0o600)
  }
}
