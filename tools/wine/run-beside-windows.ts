import { TEST_FAILED } from './name-failures.ts'
import { runQuietly } from './run-quietly.ts'

/** The exit code of `enter.sh` when Wine's server has crashed. */
const SERVER_CRASHED = 99

/** Runs tests beside a Windows, and once more if Wine's server crashes before one has failed. */
export async function runBesideWindows(name: string, command: readonly string[]) {
  const first = await runQuietly(command)
  if (first.code !== SERVER_CRASHED || first.output.includes(TEST_FAILED)) return first
  console.log(`— ${name}: Wine's server has crashed; once more …`)
  return await runQuietly(command)
}
