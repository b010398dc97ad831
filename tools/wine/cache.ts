import { createHash } from 'node:crypto'
import { mkdtempSync, readdirSync, readFileSync, renameSync, rmSync, statSync, utimesSync } from 'node:fs'
import { homedir } from 'node:os'
import { join } from 'node:path'
import { apart } from './apart.ts'
import { runQuietly } from './run-quietly.ts'

/** This machine can't run Windows, which is no fault of the project. */
export class NoWindows extends Error {}

export const CACHE = join(process.env.XDG_CACHE_HOME || join(homedir(), '.cache'), 'kolvenpos')
const UNUSED_MS = 7 * 24 * 60 * 60 * 1000
/** The exit code of `make-once.sh` when this machine is at fault. */
const MACHINE_AT_FAULT = 3

/** Has a script make a folder of the cache, whose name holds what the folder depends on. */
export async function makeOnce(
  kind: string,
  { maker, sources = [], megabytes }: { maker: string; sources?: readonly string[]; megabytes: number },
): Promise<string> {
  const hash = createHash('sha256')
  for (const file of [maker, ...sources]) hash.update(readFileSync(file))
  const folder = join(CACHE, `${kind}-${hash.digest('hex').slice(0, 12)}`)
  const script = join(import.meta.dirname, 'make-once.sh')
  const { code, output } = await runQuietly(apart('timeout', '1h', script, folder, maker, `${megabytes}`))
  const lastLines = output.trimEnd().split('\n').slice(-15)
  if (code === MACHINE_AT_FAULT) throw new NoWindows(lastLines.at(-1))
  if (code !== 0) throw new Error(`${maker} failed (${code}):\n${lastLines.join('\n')}`)
  utimesSync(folder, new Date(), new Date())
  return folder
}

/** Other branches may have recipes of their own, so an old one goes only after a while. */
export function removeUnused(): void {
  for (const name of readdirSync(CACHE)) {
    const path = join(CACHE, name)
    const usedAt = statSync(path, { throwIfNoEntry: false })?.mtimeMs ?? 0
    if (name === 'run' || Date.now() - usedAt <= UNUSED_MS) continue
    // moved first: when this is interrupted, half a folder must not be taken for a whole one
    const away = mkdtempSync(join(CACHE, 'unused-'))
    try {
      renameSync(path, join(away, name))
    } catch {
      // another checkout has just removed it
    }
    rmSync(away, { recursive: true })
  }
}
