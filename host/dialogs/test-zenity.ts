import { mkdirSync, readdirSync, readFileSync, renameSync, rmSync, writeFileSync } from 'node:fs'
import { join } from 'node:path'

/** Notes its arguments, and stays open until the test has written its answer: an exit code and the output. */
const SCRIPT = `#!/bin/sh
me="\${0%/*}/$$"
printf '%s\\0' "$@" > "$me.part" && mv "$me.part" "$me.open"
until [ -e "$me.answer" ]; do
  [ -e "$0" ] && kill -0 $PPID || exit 255
  sleep 0.02
done
{ read -r status; cat; } < "$me.answer"
rm "$me.answer"
exit "$status"
`

/** A dialog of the scripted program, open until it is answered. */
export interface OpenDialog {
  readonly processId: number
  readonly args: readonly string[]
  /** The path that the dialog proposes. */
  readonly proposed: string | undefined
  /** Presses Save or OK, with this path or the proposed one. */
  accept(path?: string): void
  cancel(): void
  /** Ends as a program that has broken down. */
  fail(): void
}

/** Puts a scripted `zenity` into a folder, which the test puts first on the PATH. */
export function installTestZenity(folder: string): { takeOpenDialog(): OpenDialog | undefined } {
  mkdirSync(folder, { recursive: true })
  writeFileSync(join(folder, 'zenity'), SCRIPT, { mode: 0o755 })

  function takeOpenDialog(): OpenDialog | undefined {
    const name = readdirSync(folder).find(file => file.endsWith('.open'))
    if (!name) return undefined
    const args = readFileSync(join(folder, name), 'utf8').split('\0').slice(0, -1)
    rmSync(join(folder, name))
    const processId = Number.parseInt(name, 10)
    const proposed = args.find(arg => arg.startsWith('--filename='))?.slice('--filename='.length)

    function answer(status: number, output = ''): void {
      const own = join(folder, String(processId))
      writeFileSync(`${own}.part`, `${status}\n${output}\n`)
      renameSync(`${own}.part`, `${own}.answer`)
    }
    return {
      processId,
      args,
      proposed,
      accept: (path = proposed) => answer(0, path),
      cancel: () => answer(1),
      fail: () => answer(255),
    }
  }
  return { takeOpenDialog }
}
