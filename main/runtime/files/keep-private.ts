import { chmodSync, lstatSync } from 'node:fs'
import { recordDiagnostic } from '../diagnostics/index.ts'

/**
 * Takes a file or folder of ours from the other users of the machine. A link leads to a place that somebody chose, which
 * may be shared. Some disks know no rights: the shop opens all the same. Windows keeps its users apart by itself.
 */
export function keepPrivate(path: string): void {
  if (process.platform === 'win32') return
  try {
    const found = lstatSync(path, { throwIfNoEntry: false })
    if (found && !found.isSymbolicLink() && found.mode & 0o077) chmodSync(path, found.mode & 0o700)
  } catch (failure) {
    recordDiagnostic('warn', 'files', `Other users of this machine may read ${path}: ${failure}`)
  }
}
