import { findDialogs } from '#host/dialogs/find-dialogs.ts'
import { hasDisplay } from '#host/has-display.ts'
import { thisSystem } from '#host/this-system.ts'
import { installDebianPackage } from './debian-package.ts'

/** Installs the program for the system's dialogs where the user may do that. The till sells without it too. */
export function ensureDialogs(): void {
  if (!hasDisplay(thisSystem) || findDialogs(thisSystem)) return
  installDebianPackage('zenity', 'the dialogs for saving files', '--no-install-recommends')
  if (!findDialogs(thisSystem))
    console.error('Files can only be saved once zenity is installed (on Debian: sudo apt install zenity).')
}
