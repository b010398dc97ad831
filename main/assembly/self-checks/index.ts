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

/** Such a run works on the device database alone, and leaves the shop's own tracks as they are. */
export const isSelfCheckRun = (): boolean => process.argv.some(argument => argument.endsWith('-smoke-test'))

/** They write into the open database: an installed build needs one that was named for them. */
export const mayRunSelfChecks = (installed: boolean): boolean =>
  !installed || Boolean(process.env.GANTRIX_STORE_SMOKE_DB)

export function startSelfChecks({ host }: Application, window: HostWindow): void {
  if (!mayRunSelfChecks(host.installed)) return
  for (const { argument, scope, run } of SELF_CHECKS) {
    if (!process.argv.includes(argument)) continue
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
