import { spawn, spawnSync } from 'node:child_process'
import { createHash } from 'node:crypto'
import { once } from 'node:events'
import { mkdirSync, openSync, readdirSync, readFileSync, rmSync, statSync, utimesSync } from 'node:fs'
import { homedir } from 'node:os'
import { join } from 'node:path'
import { findProgram } from '#host/find-program.ts'
import { thisSystem } from '#host/this-system.ts'
import { root } from '../root.ts'

/** This machine can't run Windows, which is no fault of the project. */
export class NoWindows extends Error {}

/** The command that runs another one beside a Windows of its own, which ends with it. */
export type BesideWindows = (...command: readonly string[]) => string[]

const CACHE = join(process.env.XDG_CACHE_HOME || join(homedir(), '.cache'), 'kolvenpos')
const UNUSED_MS = 7 * 24 * 60 * 60 * 1000
/** The exit code of `make-root.sh` when nothing can be downloaded. */
const NO_MIRROR = 3

const script = (name: string): string => join(import.meta.dirname, name)

/** In mount and process namespaces that end with this process, however it ends. */
const apart = (...command: readonly string[]): string[] => [
  ...['setpriv', '--pdeathsig', 'KILL'],
  ...['unshare', '--mount', '--pid', '--fork', '--kill-child', '--mount-proc'],
  ...command,
]

/** Sets Windows up in the user's cache folder, once for each recipe and each set of packages. */
export async function setUpWindows(): Promise<BesideWindows> {
  const missing = whatIsMissing()
  if (missing) throw new NoWindows(missing)
  const [machine, packages] = await Promise.all([
    makeOnce('wine', script('make-root.sh')),
    makeOnce('packages', script('make-packages.sh'), join(root, 'package-lock.json')),
  ])
  removeUnused()
  return (...command) => apart(script('enter.sh'), machine, packages, ...command)
}

function whatIsMissing(): string | undefined {
  if (process.platform !== 'linux' || !findProgram(thisSystem, ['apt-get'])) return 'that takes a Debian'
  if (process.getuid?.() !== 0) return 'that takes root'
  mkdirSync(join(CACHE, 'run'), { recursive: true })
  const [program = '', ...args] = apart('sh', '-c', TRY_MOUNTS, CACHE)
  return spawnSync(program, args).status === 0 ? undefined : 'this machine lets nobody mount folders'
}

/** As `enter.sh` does it: some containers forbid that. */
const TRY_MOUNTS = `mount -t tmpfs try "$0/run" && cd "$0/run" && mkdir changes work root &&
  mount -t overlay -o "lowerdir=$0,upperdir=changes,workdir=work" try root`

/** Has a script make a folder of the cache, whose name holds what the folder depends on. */
async function makeOnce(kind: string, maker: string, ...sources: string[]): Promise<string> {
  const hash = createHash('sha256')
  for (const file of [maker, ...sources]) hash.update(readFileSync(file))
  const folder = join(CACHE, `${kind}-${hash.digest('hex').slice(0, 12)}`)
  const log = `${folder}.log`
  const output = openSync(log, 'w')
  const [program = '', ...args] = apart('timeout', '20m', script('make-once.sh'), folder, maker)
  const child = spawn(program, args, { cwd: root, stdio: ['ignore', output, output] })
  const [code] = await once(child, 'exit')
  if (code === NO_MIRROR) throw new NoWindows("Debian's packages are out of reach")
  if (code !== 0) throw new Error(`${maker} failed (${code}); the end of ${log}:\n${lastLines(log)}`)
  utimesSync(folder, new Date(), new Date())
  return folder
}

const lastLines = (file: string): string =>
  readFileSync(file, 'utf8').trimEnd().split('\n').slice(-15).join('\n')

/** Other branches may have recipes of their own, so an old one goes only after a while. */
function removeUnused(): void {
  for (const name of readdirSync(CACHE)) {
    const path = join(CACHE, name)
    const usedAt = statSync(path, { throwIfNoEntry: false })?.mtimeMs ?? 0
    if (name !== 'run' && Date.now() - usedAt > UNUSED_MS) rmSync(path, { recursive: true, force: true })
  }
}
