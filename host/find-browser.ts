import { homedir } from 'node:os'
import { join } from 'node:path'
import { findProgram, isProgram } from './find-program.ts'

/** The Chromium browser of this machine, or the one that the environment variable KOLVEN_BROWSER names. */
export function findBrowser(environment: NodeJS.ProcessEnv = process.env): string | undefined {
  const { KOLVEN_BROWSER: named, PATH: path } = environment
  if (named) return isProgram(named) ? named : findProgram([named], path)
  return findProgram(namesOnPath, path) ?? usualPlaces(environment).find(isProgram)
}

const namesOnPath = [
  'chromium',
  'chromium-browser',
  'google-chrome-stable',
  'google-chrome',
  'microsoft-edge-stable',
  'microsoft-edge',
]

function usualPlaces(environment: NodeJS.ProcessEnv): string[] {
  switch (process.platform) {
    case 'win32': {
      const roots = ['ProgramFiles(x86)', 'ProgramFiles', 'LOCALAPPDATA'].flatMap(
        name => environment[name] ?? [],
      )
      const programs = ['Microsoft/Edge/Application/msedge.exe', 'Google/Chrome/Application/chrome.exe']
      return programs.flatMap(program => roots.map(root => join(root, program)))
    }
    case 'darwin':
      return ['Google Chrome', 'Chromium', 'Microsoft Edge'].flatMap(name =>
        ['/Applications', join(homedir(), 'Applications')].map(
          folder => `${folder}/${name}.app/Contents/MacOS/${name}`,
        ),
      )
    default:
      return ['/opt/google/chrome/chrome', '/opt/microsoft/msedge/msedge', '/snap/bin/chromium']
  }
}
