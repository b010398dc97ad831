import { rm, stat } from 'node:fs/promises'
import { join } from 'node:path'
import { recordDiagnostic, recordError } from '#main/runtime/index.ts'
import { madeAt, namesIn } from './backup-folder.ts'
import { readNote } from './backup-notes.ts'

/**
 * Removes the oldest automatic backups that have left the list, until so many bytes are gone. Safety copies have the same
 * names, so a file goes only if its note says what it is. The note stays: the mirror may still hold a copy.
 */
export async function removeUnlisted(
  folder: string,
  listed: readonly { readonly fileName: string }[],
  bytes: number,
): Promise<void> {
  const kept = new Set(listed.map(({ fileName }) => fileName))
  let missing = bytes
  for (const fileName of (await namesIn(folder)).toSorted()) {
    if (missing <= 0) return
    if (!madeAt(fileName) || kept.has(fileName)) continue
    const note = readNote(folder, fileName)
    if (note?.kind !== 'automatic') continue
    try {
      const file = join(folder, fileName)
      const { size } = await stat(file)
      if (note.sizeBytes !== size) continue
      await rm(file)
      missing -= size
      recordDiagnostic('info', 'backup', `${fileName}, an old automatic backup, made room on the disk`)
    } catch (failure) {
      recordError('backup', failure) // one that can't be removed doesn't keep the others
    }
  }
}
