/*
 * Makes sure that the MinGW cross-compiler for 64-bit Windows is there, naming its Debian package.
 */
import { ensureProgram } from '../debian-package.ts'

export const WINDOWS_COMPILER = 'x86_64-w64-mingw32-gcc'

export const ensureWindowsCompiler = (): void =>
  ensureProgram(
    WINDOWS_COMPILER,
    'gcc-mingw-w64-x86-64-win32',
    'the compiler of programs for Windows',
    '--no-install-recommends',
  )
