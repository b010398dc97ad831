import { homedir } from 'node:os'
import { join } from 'node:path'
import { findProgram, isProgram } from './find-program.ts'

/** Finds the Chromium browser of this machine; the environment variable KOLVEN_BROWSER names another. */
export function findBrowser(environment: NodeJS.ProcessEnv = process.env): string {
  const named = environment.KOLVEN_BROWSER
  if (named) {
    const browser = isProgram(named) ? named : findProgram([named], environment.PATH)
    if (browser) return browser
    throw new Error(`KOLVEN_BROWSER names "${named}", which is no program.`)
  }
  const browser = findProgram(namesOnPath, environment.PATH) ?? usualPlaces(environment).find(isProgram)
  if (browser) return browser
  throw new Error(
    'No Chromium browser was found. Install Chromium, Chrome or Edge, or name one in KOLVEN_BROWSER.',
  )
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
