import { readFileSync } from 'node:fs'
import { readdir } from 'node:fs/promises'
import { basename, join, sep } from 'node:path'
import { isInstalled } from './folders.ts'

interface Contents {
  readonly version: string
  /** What an installed version brought along, as paths with "/". */
  readonly files?: readonly string[]
}

const DESCRIPTION = 'package.json'

/** What the application's folder holds. */
export function contentsOf(application: string): Contents {
  try {
    return JSON.parse(readFileSync(join(application, DESCRIPTION), 'utf8'))
  } catch (failure) {
    if (!isInstalled(application)) throw failure
    // the folder is named after its version
    return { version: basename(application), files: [DESCRIPTION] }
  }
}

/** The files of an installed version that are gone, such as those that a virus scanner took. */
export async function missingFiles(application: string): Promise<string[]> {
  const { files = [] } = contentsOf(application)
  if (files.length === 0) return []
  const found = await readdir(application, { recursive: true })
  const there = new Set(found.map(name => name.replaceAll(sep, '/')))
  return files.filter(name => !there.has(name))
}
