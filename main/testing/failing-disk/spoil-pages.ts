import { closeSync, openSync, writeSync } from 'node:fs'

const PAGE = 4096
/** What `failing-disk.c` takes for a block that can't be read. */
const MARK = 'UNREADABLE BLOCK'

/** Damages pages of a database; a process on a failing disk can't read them at all. */
export function spoilPages(file: string, pages: readonly number[]): void {
  const disk = openSync(file, 'r+')
  for (const page of pages) writeSync(disk, MARK.repeat(PAGE / MARK.length), (page - 1) * PAGE)
  closeSync(disk)
}
