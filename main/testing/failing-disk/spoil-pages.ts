import { closeSync, openSync, readFileSync, writeFileSync, writeSync } from 'node:fs'
import { DatabaseSync } from 'node:sqlite'

const PAGE = 4096
/** What `failing-disk.c` takes for a block that can't be read. */
const MARK = 'UNREADABLE BLOCK'

/** Damages pages of a database; a process on a failing disk can't read them at all. */
export function spoilPages(file: string, pages: readonly number[]): void {
  const disk = openSync(file, 'r+')
  for (const page of pages) writeSync(disk, MARK.repeat(PAGE / MARK.length), (page - 1) * PAGE)
  closeSync(disk)
}

/** The numbers of the first pages of these tables. */
function pagesOf(file: string, ...names: readonly string[]): number[] {
  using connection = new DatabaseSync(file, { readOnly: true })
  const find = connection.prepare('SELECT "rootpage" FROM "sqlite_schema" WHERE "name" = ?')
  return names.map(name => Number(find.get(name)?.rootpage))
}

/** Damages those pages, and returns their numbers. */
export function spoilTables(file: string, ...names: readonly string[]): number[] {
  const pages = pagesOf(file, ...names)
  spoilPages(file, pages)
  return pages
}

/** Puts the first page of one table in the place of another's, as a disk does that writes a block to the wrong place. */
export function misplaceTable(file: string, name: string, over: string): void {
  const content = readFileSync(file)
  const [from = 0, to = 0] = pagesOf(file, name, over)
  content.copy(content, (to - 1) * PAGE, (from - 1) * PAGE, from * PAGE)
  writeFileSync(file, content)
}
