import type { System } from './system.ts'

/**
 * The full path of a program that comes with Windows. A bare name would be looked for in the working folder
 * first, and then on a PATH that may have lost the system's folders.
 */
export const windowsProgram = ({ path, environment }: System, ...below: string[]): string =>
  path.join(environment.SystemRoot || 'C:\\Windows', ...below)
