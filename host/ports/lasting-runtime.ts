import { createReadStream, createWriteStream } from 'node:fs'
import { mkdir, readdir, rename, rm, stat } from 'node:fs/promises'
import { dirname, join } from 'node:path'
import { pipeline } from 'node:stream/promises'

/** Beside the folder of all versions, with a folder for each Node that one of them listens with. */
const runtimesOf = (versions: string): string => join(dirname(versions), 'runtime')

/** A copy of this process's Node, at a path that stays until a version brings another Node. */
export async function lastingRuntime(application: string, runtime = process.execPath): Promise<string> {
  const folder = join(runtimesOf(dirname(application)), process.version)
  const file = join(folder, 'node.exe')
  const { size } = await stat(runtime)
  const isThere = async () => (await stat(file).catch(() => undefined))?.size === size
  if (await isThere()) return file

  await mkdir(folder, { recursive: true })
  const unfinished = join(folder, `${process.pid}.copy`)
  try {
    // no second name for the same file: Windows may go on calling the program by its first one
    await pipeline(createReadStream(runtime), createWriteStream(unfinished, { mode: 0o755, flush: true }))
    await rename(unfinished, file)
  } catch (failure) {
    await rm(unfinished, { force: true })
    // another till of this installation may have been faster
    if (!(await isThere())) throw failure
  }
  return file
}

/** What can't be deleted, because a till of another version listens with it, goes with a later update. */
export async function removeOtherRuntimes(versions: string): Promise<void> {
  const folder = runtimesOf(versions)
  for (const name of await readdir(folder).catch(() => []))
    if (name !== process.version) await rm(join(folder, name), { recursive: true }).catch(() => undefined)
}
