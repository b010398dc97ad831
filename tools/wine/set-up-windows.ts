import { spawnSync } from 'node:child_process'
import { readdirSync } from 'node:fs'
import { join } from 'node:path'
import { findProgram } from '#host/find-program.ts'
import { thisSystem } from '#host/this-system.ts'
import { root } from '../root.ts'
import { apart } from './apart.ts'
import { CACHE, makeOnce, NoWindows, removeUnused } from './cache.ts'

/** The command that runs another one beside a Windows of its own, which ends with it. */
export type BesideWindows = (...command: readonly string[]) => string[]

const inFolder = (name: string): string => join(import.meta.dirname, name)

/** Sets Windows up in the user's cache folder, once for each recipe and each set of packages. */
export async function setUpWindows(): Promise<BesideWindows> {
  const missing = whatIsMissing()
  if (missing) throw new NoWindows(missing)
  const programs = readdirSync(import.meta.dirname).filter(name => /\.[ch]$/.test(name))
  const folders = await Promise.all([
    makeOnce('wine', { maker: inFolder('make-root.sh'), megabytes: 4000 }),
    makeOnce('packages', {
      maker: inFolder('make-packages.sh'),
      sources: [join(root, 'package-lock.json')],
      megabytes: 1000,
    }),
    makeOnce('programs', {
      maker: inFolder('make-programs.sh'),
      sources: programs.map(inFolder),
      megabytes: 1,
    }),
  ])
  removeUnused()
  return (...command) => apart(inFolder('enter.sh'), ...folders, ...command)
}

function whatIsMissing(): string | undefined {
  if (process.platform !== 'linux' || !findProgram(thisSystem, ['apt-get'])) return 'that takes a Debian'
  if (process.getuid?.() !== 0) return 'that takes root'
  const [program = '', ...args] = apart('sh', '-c', TRY_MOUNTS, CACHE)
  const { status, stderr } = spawnSync(program, args, { encoding: 'utf8' })
  return status === 0 ? undefined : `this machine can't mount folders: ${stderr?.split('\n')[0]}`
}

/** As `enter.sh` does it: some containers forbid that. */
const TRY_MOUNTS = `mkdir -p "$0/run" && mount -t tmpfs try "$0/run" && cd "$0/run" && mkdir changes work root &&
  mount -t overlay -o "lowerdir=$0,upperdir=changes,workdir=work" try root`
