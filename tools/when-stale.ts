import { createHash } from 'node:crypto'
import { existsSync, readdirSync, readFileSync, statSync, writeFileSync } from 'node:fs'
import { join, sep } from 'node:path'
import { root } from './root.ts'

/** Builds a part of `dist/` when its sources (files and folders) or the packages have changed since the last time. */
export async function whenStale(
  part: string,
  sources: readonly string[],
  build: () => Promise<unknown>,
): Promise<void> {
  const stamp = join(root, 'dist', `${part}-built-from`)
  const state = stateOf([...sources, 'package-lock.json'])
  if (existsSync(stamp) && readFileSync(stamp, 'utf8') === state) return
  console.error(`Building the ${part} …`)
  await build()
  writeFileSync(stamp, state)
}

function stateOf(sources: readonly string[]): string {
  const hash = createHash('sha256')
  function add(name: string): void {
    const path = root + sep + name
    const found = statSync(path, { throwIfNoEntry: false }) // an editor's temporary file may be gone already
    // whole milliseconds, since the tests inside Windows read other fractions
    if (found?.isFile()) hash.update(`${name} ${found.size} ${Math.floor(found.mtimeMs)}\n`)
    else if (found)
      for (const inner of readdirSync(path).sort()) if (!inner.includes('.test.')) add(`${name}/${inner}`)
  }
  for (const name of sources) add(name)
  return hash.digest('hex')
}
