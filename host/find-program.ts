import type { System } from './system.ts'

/** The full path of the first of these programs that is on the path of the system. */
export function findProgram(system: System, names: readonly string[]): string | undefined {
  const { path, environment, platform } = system
  const folders = (environment.PATH ?? '').split(path.delimiter).filter(folder => folder !== '')
  const fileIn = platform === 'win32' ? windowsFile : path.join
  return names.flatMap(name => folders.map(folder => fileIn(folder, name))).find(system.isProgram)

  /** A folder of the PATH may stand in quotes there, and a program is named without its ending. */
  function windowsFile(folder: string, name: string): string {
    return path.join(folder.replaceAll('"', ''), /\.exe$/i.test(name) ? name : `${name}.exe`)
  }
}
