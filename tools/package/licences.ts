import { existsSync, readdirSync, readFileSync } from 'node:fs'
import { join } from 'node:path'
import { root } from '../root.ts'

/** The licences of the runtime and of every package that is built in: most ask that their text goes with the code. */
export function licences(): string {
  const { packages } = JSON.parse(readFileSync(join(root, 'package-lock.json'), 'utf8'))
  return Object.entries<LockedPackage>(packages)
    .filter(
      ([path, { dev }]) => path !== '' && !dev && !NOT_BUILT_IN.test(path) && existsSync(join(root, path)),
    )
    .map(([path, { version, license }]) => {
      const name = path.slice(path.lastIndexOf('node_modules/') + 'node_modules/'.length)
      return `${name} ${version}: ${license}\n\n${licenceTexts(join(root, path))}`
    })
    .join(`\n${'-'.repeat(80)}\n`)
}

/** The PDF library would draw with it where there is no browser. */
const NOT_BUILT_IN = /^node_modules\/@napi-rs\/canvas/

interface LockedPackage {
  readonly version: string
  readonly license: string
  readonly dev?: boolean
}

const licenceTexts = (folder: string): string =>
  readdirSync(folder)
    .filter(name => /^(licen[cs]e|notice)/i.test(name))
    .map(name => readFileSync(join(folder, name), 'utf8'))
    .join('\n')
