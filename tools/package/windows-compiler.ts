import { findProgram } from '#host/find-program.ts'
import { thisSystem } from '#host/this-system.ts'
import { installDebianPackage } from '../debian-package.ts'

export const WINDOWS_COMPILER = 'x86_64-w64-mingw32-gcc'

/** Installs the compiler of programs for Windows where the user may do that. */
export function ensureWindowsCompiler(): void {
  if (findProgram(thisSystem, [WINDOWS_COMPILER])) return
  installDebianPackage(
    'gcc-mingw-w64-x86-64-win32',
    'the compiler of programs for Windows',
    '--no-install-recommends',
  )
}
