import type { System } from './system.ts'

/** The full path of the first of these programs found on the PATH. */
export function findProgram(system: System, names: readonly string[]): string | undefined {
  const { path, environment, platform } = system
  const folders = (environment.PATH ?? '').split(path.delimiter).filter(folder => folder !== '')
  const fileIn = platform === 'win32' ? windowsFile : path.join
  return names.flatMap(name => folders.map(folder => fileIn(folder, name))).find(system.isProgram)

  /** On Windows, PATH entries may be quoted, and the name may lack its ".exe". */
  function windowsFile(folder: string, name: string): string {
    return path.join(folder.replaceAll('"', ''), /\.exe$/i.test(name) ? name : `${name}.exe`)
  }
}
