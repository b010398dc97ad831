import { execFileSync } from 'node:child_process'
import { chmodSync, cpSync, globSync, mkdirSync, rmSync, writeFileSync } from 'node:fs'
import { dirname, join, sep } from 'node:path'
import { PDF_LIBRARY_FILES } from '#host/printing/own-pages.ts'
import { TYPEFACE_FILES } from '#host/printing/typeface.ts'
import { SERVICE_SCRIPT } from '../build.ts'
import { root } from '../root.ts'
import { screenFiles } from '../screens/put-in-place.ts'
import { licences } from './licences.ts'
import { type BuildSystem, runtimeFor } from './runtime.ts'
import { ensureWindowsCompiler, WINDOWS_COMPILER } from './windows-compiler.ts'

export interface BuildRequest {
  readonly system: BuildSystem
  readonly version: string
  /** The folder of the built service. */
  readonly service?: string
}

/**
 * Writes an installation: the launcher, and a folder of the version with all that runs. Within it everything lies where
 * it does in this project.
 */
export function composeBuild(
  folder: string,
  { system, version, service = dirname(SERVICE_SCRIPT) }: BuildRequest,
) {
  const target = join(folder, 'versions', version)
  const copy = (from: string, to: string) => cpSync(from, join(target, to), { recursive: true })
  const program = system === 'win-x64' ? 'node.exe' : 'node'

  mkdirSync(target, { recursive: true })
  copy(join(runtimeFor(system), 'bin', program), program)
  copy(service, 'dist/service')
  for (const file of screenFiles(join(root, 'dist')))
    copy(join(root, 'dist', 'screens', file), `dist/screens/${file}`)
  copy(join(root, 'dist', 'bridge'), 'dist/bridge')
  copy(join(root, 'database', 'migrations'), 'resources/database/migrations')
  const typeface = '@fontsource/ibm-plex-sans-arabic'
  const pdfLibrary = system === 'win-x64' ? PDF_LIBRARY_FILES : []
  for (const file of [`${typeface}/package.json`, ...TYPEFACE_FILES, ...pdfLibrary])
    copy(join(root, 'node_modules', file), `node_modules/${file}`)
  // the service looks at its start whether a virus scanner has taken one
  const files = globSync('**/*.*', { cwd: target }).map(file => file.replaceAll(sep, '/'))
  const description = { name: 'kolvenpos', version, type: 'module', files }
  writeFileSync(join(target, 'package.json'), JSON.stringify(description))
  writeFileSync(join(target, 'LICENSES.txt'), licences())
  writeLauncher(join(folder, launcherOf(system)), system)
  // the last file: without it, the launcher takes the version for unfinished
  writeFileSync(join(target, 'installed.json'), '{}')
}

/** The program that a shop starts, in the installation's folder. */
export const launcherOf = (system: BuildSystem): string =>
  system === 'win-x64' ? 'KOLVENPOS.exe' : 'KOLVENPOS'

const LAUNCHER_SOURCES = join(import.meta.dirname, 'launcher')

function writeLauncher(file: string, system: BuildSystem): void {
  if (system === 'win-x64') {
    compileLauncher(file)
  } else {
    cpSync(join(LAUNCHER_SOURCES, 'KOLVENPOS'), file)
    chmodSync(file, 0o755)
  }
}

function compileLauncher(file: string): void {
  ensureWindowsCompiler()
  const run = (program: string, ...args: string[]) => execFileSync(program, args, { cwd: LAUNCHER_SOURCES })
  const icon = `${file}.o`
  run('x86_64-w64-mingw32-windres', 'launcher.rc', icon)
  run(WINDOWS_COMPILER, '-municode', '-mwindows', '-Os', '-s', '-o', file, 'launcher.c', icon)
  rmSync(icon)
}
