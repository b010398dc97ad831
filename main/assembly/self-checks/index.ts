/*
 * Runs the self-checks named on the command line and turns each outcome into an exit code.
 * startSelfChecks starts the window checks once the page has loaded; startBulkImportCheck needs no
 * window. Both hand a promise to endWith, which prints the result and exits with 0, or leaves the
 * failure to fail, which records it and exits with 1.
 */
import type { DesktopHost, HostWindow } from '#host/desktop-host.ts'
import { recordError } from '#main/runtime/index.ts'
import type { Application } from '../application.ts'
import { runProductAcceptanceBulkOnly } from './bulk-import.ts'
import { runPhase0SmokeTest } from './phase-0.ts'
import { runPhase1SmokeTest } from './phase-1.ts'
import { runPhase20SmokeTest } from './phase-20.ts'
import { runProductAcceptanceSmokeTest } from './product-acceptance.ts'
import { mayRunSelfChecks } from './requested.ts'

/** Flows that run in the window through the desktop API, as a screen does, and end the process. */
const SELF_CHECKS: readonly SelfCheck[] = [
  { argument: '--phase0-smoke-test', scope: 'smoke', run: runPhase0SmokeTest },
  { argument: '--phase1-smoke-test', scope: 'phase1.smoke', run: runPhase1SmokeTest },
  { argument: '--phase20-smoke-test', scope: 'phase20.smoke', run: runPhase20SmokeTest },
  {
    argument: '--product-acceptance-smoke-test',
    scope: 'product-acceptance.smoke',
    run: runProductAcceptanceSmokeTest,
  },
]

interface SelfCheck {
  /**
   * Compared with whole command-line arguments, so one with a value attached doesn't match.
   */
  readonly argument: string
  readonly scope: string
  run(window: HostWindow): Promise<object>
}

/** The checks that this process was started for. */
export const requestedSelfChecks = (installed: boolean): readonly SelfCheck[] =>
  mayRunSelfChecks(installed) ? SELF_CHECKS.filter(({ argument }) => process.argv.includes(argument)) : []

export function startSelfChecks({ host }: Application, window: HostWindow): void {
  for (const { scope, run } of requestedSelfChecks(host.installed)) {
    // Without this, a window closed midway could leave the check's promise pending, and the
    // process would wait for a result that never comes.
    window.onClosed(() => fail(host, scope, new Error('The window was closed before the check had ended.')))
    endWith(
      host,
      scope,
      window.loaded.then(() => run(window)),
    )
  }
}

export const startBulkImportCheck = (application: Application): void =>
  endWith(application.host, 'product-acceptance.bulk', runProductAcceptanceBulkOnly(application))

/** Prints the check's result as one line of JSON and exits; with code 1 if the check fails. */
function endWith(host: DesktopHost, scope: string, check: Promise<object>): void {
  check
    .then(result => {
      // Exits in the callback, after the line has been written, because an earlier exit could cut
      // off the output.
      process.stdout.write(`${JSON.stringify(result)}\n`, () => host.exit(0))
    })
    .catch(failure => fail(host, scope, failure))
}

function fail(host: DesktopHost, scope: string, failure: unknown): never {
  recordError(scope, failure)
  return host.exit(1)
}
