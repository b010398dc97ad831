import { execFileSync, spawnSync } from 'node:child_process'
import { join } from 'node:path'
import { temporaryFolder } from '../temporary-folder.ts'

/** Why no disk can be made to fail here; undefined where it can. */
export const noFailingDisk: string | undefined =
  process.platform !== 'linux'
    ? 'only Linux can put a failing disk under a process'
    : spawnSync('cc', ['--version']).error && 'there is no C compiler'

/** The environment of a process that can't read the blocks that `spoilPages` has spoilt. */
export function onFailingDisk(): NodeJS.ProcessEnv {
  const library = join(temporaryFolder(), 'failing-disk.so')
  execFileSync('cc', ['-shared', '-fPIC', '-o', library, join(import.meta.dirname, 'failing-disk.c'), '-ldl'])
  return { ...process.env, LD_PRELOAD: library }
}
