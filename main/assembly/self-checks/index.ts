import type { HostWindow } from '#host/desktop-host.ts'
import { recordError } from '#main/runtime/index.ts'
import type { Application } from '../application.ts'
import { runPhase0SmokeTest } from './phase-0.ts'
import { runPhase1SmokeTest } from './phase-1.ts'

/** Flows that run in the window through the desktop API, as a screen does, and end the process. */
const SELF_CHECKS: readonly SelfCheck[] = [
  { argument: '--phase0-smoke-test', scope: 'smoke', run: runPhase0SmokeTest },
  { argument: '--phase1-smoke-test', scope: 'phase1.smoke', run: runPhase1SmokeTest },
]

interface SelfCheck {
  readonly argument: string
  readonly scope: string
  run(window: HostWindow): Promise<object>
}

/** They write into the open database: an installed build needs one that was named for them. */
const mayRunSelfChecks = (installed: boolean): boolean =>
  !installed || Boolean(process.env.GANTRIX_STORE_SMOKE_DB)

/** The checks that this process was started for. */
export const requestedSelfChecks = (installed: boolean): readonly SelfCheck[] =>
  mayRunSelfChecks(installed) ? SELF_CHECKS.filter(({ argument }) => process.argv.includes(argument)) : []

export function startSelfChecks({ host }: Application, window: HostWindow): void {
  for (const { scope, run } of requestedSelfChecks(host.installed)) {
    window.loaded
      .then(() => run(window))
      .then(result => {
        process.stdout.write(`${JSON.stringify(result)}\n`, () => host.exit(0))
      })
      .catch(failure => {
        recordError(scope, failure)
        host.exit(1)
      })
  }
}
