/*
 * Looks for a browser in three steps: the environment variable, the names on the PATH, then the
 * usual install places. The first hit wins, and undefined means that none was found.
 */
import { findProgram } from './find-program.ts'
import type { System } from './system.ts'
import { thisSystem } from './this-system.ts'

/** The Chromium browser of this machine, or the one that the environment variable KOLVEN_BROWSER names. */
export function findBrowser(system: System = thisSystem): string | undefined {
  const named = system.environment.KOLVEN_BROWSER
  // Takes a path or a bare name. When neither leads to a program, the result is undefined and no
  // other browser is tried.
  if (named) return system.isProgram(named) ? named : findProgram(system, [named])
  return findProgram(system, namesOnPath) ?? usualPlaces(system).find(system.isProgram)
}

/**
 * Order matters: a name is sought in all PATH folders before the next name gets its turn.
 */
const namesOnPath = [
  'chromium',
  'chromium-browser',
  'google-chrome-stable',
  'google-chrome',
  'microsoft-edge-stable',
  'microsoft-edge',
]

function usualPlaces({ platform, environment, home, path }: System): string[] {
  switch (platform) {
    case 'win32': {
      // Variables that are not set drop out here, so `path.join` never gets undefined.
      const roots = ['ProgramFiles(x86)', 'ProgramFiles', 'LOCALAPPDATA'].flatMap(
        name => environment[name] ?? [],
      )
      const programs = ['Microsoft/Edge/Application/msedge.exe', 'Google/Chrome/Application/chrome.exe']
      return programs.flatMap(program => roots.map(root => path.join(root, program)))
    }
    case 'darwin':
      return ['Google Chrome', 'Chromium', 'Microsoft Edge'].flatMap(name =>
        ['/Applications', path.join(home, 'Applications')].map(
          folder => `${folder}/${name}.app/Contents/MacOS/${name}`,
        ),
      )
    default:
      return ['/opt/google/chrome/chrome', '/opt/microsoft/msedge/msedge', '/snap/bin/chromium']
  }
}
