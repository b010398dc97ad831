import { createHash } from 'node:crypto'
import {
  existsSync,
  mkdirSync,
  mkdtempSync,
  readdirSync,
  readFileSync,
  rmSync,
  statSync,
  writeFileSync,
} from 'node:fs'
import { join, sep } from 'node:path'
import { setTimeout as delay } from 'node:timers/promises'
import { lockFolder } from '#host/instance-lock.ts'
import { root } from './root.ts'

export interface BuiltPart {
  readonly name: string
  /** Files and folders. */
  readonly sources: readonly string[]
  /** Builds into an empty folder, and moves what came out to its place. */
  readonly build: (aside: string) => Promise<void>
}

/** Builds a part of `dist/` when its sources or the packages have changed since the last time. */
export async function whenStale({ name, sources, build }: BuiltPart): Promise<void> {
  const stamp = join(root, 'dist', `${name}-built-from`)
  const isFresh = (state: string) => existsSync(stamp) && readFileSync(stamp, 'utf8') === state
  if (isFresh(stateOf(sources))) return

  const workshop = join(root, 'dist', 'workshop', name)
  const lock = await lockWhenFree(workshop)
  try {
    // again after each build: somebody may have saved a file meanwhile
    for (let state = stateOf(sources); !isFresh(state); state = stateOf(sources)) {
      console.error(`Building the ${name} …`)
      await buildAside(workshop, build)
      writeFileSync(stamp, state)
    }
  } finally {
    lock.close()
  }
}

/** Another process that builds the same has it ready when it is done. */
async function lockWhenFree(folder: string) {
  for (;;) {
    const lock = lockFolder(folder, 0)
    if (lock) return lock
    await delay(50)
  }
}

async function buildAside(workshop: string, build: BuiltPart['build']): Promise<void> {
  const aside = join(workshop, 'aside')
  rmSync(aside, { recursive: true, force: true }) // of a build that was killed
  mkdirSync(aside)
  try {
    // a new name, because the bundler of a killed build may still be writing
    await build(mkdtempSync(join(aside, 'build-')))
  } finally {
    rmSync(aside, { recursive: true, force: true })
  }
}

/** Changes with every file that is saved, added or removed. */
export function stateOf(sources: readonly string[]): string {
  const hash = createHash('sha256')
  function add(name: string): void {
    const path = root + sep + name
    const found = statSync(path, { throwIfNoEntry: false }) // an editor's temporary file may be gone already
    // whole milliseconds, since the tests inside Windows read other fractions
    if (found?.isFile()) hash.update(`${name} ${found.size} ${Math.floor(found.mtimeMs)}\n`)
    else if (found)
      for (const inner of readdirSync(path).sort()) if (!inner.includes('.test.')) add(`${name}/${inner}`)
  }
  for (const name of [...sources, 'package-lock.json']) add(name)
  return hash.digest('hex')
}
