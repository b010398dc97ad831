/*
 * Checks that a failed start names the database file only when its content is damaged. Both cases
 * provoke a failure with the same statement, on a file that is either spoilt first or left intact.
 */
import { join } from 'node:path'
import { DatabaseSync } from 'node:sqlite'
import { expect, test } from 'vitest'
import { misplaceTable } from '#main/testing/failing-disk/spoil-pages.ts'
import { temporaryFolder } from '#main/testing/temporary-folder.ts'
import { damagedFile } from './damaged-file.ts'

function failureOf(work: () => unknown): unknown {
  try {
    work()
  } catch (failure) {
    return failure
  }
  // Stands outside the `try`, or it would be caught and returned as the failure.
  throw new Error('It did not fail')
}

test.each([
  ['rows of another table', true],
  ['a fault of the application', false],
])('a start that fails on %s offers a backup: %s', async (_, isDamaged) => {
  const file = join(temporaryFolder(), 'shop.db')
  using db = new DatabaseSync(file)
  db.exec(`CREATE TABLE "Role" ("key" TEXT NOT NULL UNIQUE); INSERT INTO "Role" VALUES ('cashier');
    CREATE TABLE "Note" ("text" TEXT); INSERT INTO "Note" VALUES (NULL); CREATE TABLE "Filler" ("bytes" BLOB);
    INSERT INTO "Filler" VALUES (zeroblob(100000))`)
  if (isDamaged) misplaceTable(file, 'Note', 'Role')
  // NULL breaks the NOT NULL rule in an intact file too, so the error alone can't tell the cases
  // apart.
  const failure = failureOf(() => db.exec('INSERT INTO "Role" VALUES (NULL)'))
  expect(await damagedFile(failure, file)).toBe(isDamaged ? file : undefined)
})
