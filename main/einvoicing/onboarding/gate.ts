/*
 * Guards the onboarding steps: a request is checked against the device's present state, and only
 * then is the given work run, one step at a time per gate. A refusal is journaled as a single row
 * and answered as a failed result. An admitted step gets a 'start' row and then an 'ok' or 'fail'
 * row. The work receives the state that the checks have seen.
 */
import type { AuthenticatedUser } from '#contract/access.ts'
import type { ZatcaStepData, ZatcaStepResult } from '#contract/zatca-onboarding.ts'
import { reasonOf } from '#main/einvoice/index.ts'
import { type Db, nowMs } from '#main/runtime/index.ts'
import { deviceMessages, keyMessageOf } from '../devices/device-messages.ts'
import type { OnboardingState, ZatcaManager } from '../devices/manager.ts'
import { failed } from '../devices/operation.ts'
import { configProblems, type GatedStep, orderProblem, otpProblem } from './gate-checks.ts'
import { type JournalSubject, journal } from './journal.ts'
import { maskOtp } from './scrub.ts'

interface StepRequest {
  readonly user: AuthenticatedUser
  readonly step: GatedStep
  readonly deviceId: string
  readonly otp?: string
}

type StepWork = (subject: JournalSubject, before: OnboardingState) => Promise<ZatcaStepResult>

/** Lets a step call the tax authority only when the device is ready and no other step runs, and journals it. */
export class OnboardingGate {
  readonly #db: Db
  readonly #manager: ZatcaManager
  /**
   * Set from admission until the work has settled. It is held in memory per instance, so callers
   * have to share one gate for it to exclude anything.
   */
  #running: GatedStep | undefined

  constructor(db: Db, manager: ZatcaManager) {
    this.#db = db
    this.#manager = manager
  }

  async onboardingStep(request: StepRequest, work: StepWork): Promise<ZatcaStepResult> {
    const { user, step, deviceId, otp } = request
    const state = this.#manager.onboardingState(deviceId)
    const subject = { user, step, deviceId, environment: state?.environment ?? null }
    // The code itself stays out of the journal fields. A step without a code has no `otpMasked`
    // field at all.
    const masked = otp === undefined ? {} : { otpMasked: maskOtp(otp) }
    const refuse = (reasons: readonly string[]) => {
      journal(this.#db, subject, 'refused', { ...masked, reasons })
      return failed(reasons.join(' '))
    }
    if (!state) return refuse([deviceMessages.deviceUnknown.ar])
    const reasons = problemsOf(request, state)
    if (reasons.length > 0) return refuse(reasons)
    // refused and not queued: the running step changes what this one has just checked
    if (this.#running)
      return refuse([`خطوة ربط أخرى قيد التنفيذ (${this.#running}) — انتظر حتى تنتهي ثم أعد المحاولة.`])

    // Nothing is awaited between reading the state and this line, so two requests can't both pass
    // the checks.
    this.#running = step
    try {
      const { vatNumber = null, invoiceTypes = null } = state.config ?? {}
      // The `await` matters: without it `finally` would free the gate while the work is still
      // running.
      return await this.#journaled(subject, { ...masked, vatNumber, invoiceTypes }, () =>
        work(subject, state),
      )
    } finally {
      this.#running = undefined
    }
  }

  async #journaled(
    subject: JournalSubject,
    fields: Readonly<Record<string, unknown>>,
    run: () => Promise<ZatcaStepResult>,
  ): Promise<ZatcaStepResult> {
    journal(this.#db, subject, 'start', fields)
    const start = nowMs()
    // Repeats the opening fields, so the closing row can be read without its 'start' row.
    const close = (outcome: 'ok' | 'fail', closing: object) =>
      journal(this.#db, subject, outcome, { ...fields, ms: nowMs() - start, ...closing })
    try {
      const result = await run()
      if (result.success) close('ok', describe(result.data))
      else close('fail', { error: result.error, ...describe(result.data) })
      return result
    } catch (failure) {
      // A thrown failure is journaled and passed on, while a failed result is returned to the
      // caller as it is.
      close('fail', { error: reasonOf(failure) })
      throw failure
    }
  }
}

/**
 * A problem with the key replaces the check of the order.
 */
const problemsOf = ({ step, otp }: StepRequest, state: OnboardingState): string[] =>
  [
    otp === undefined ? undefined : otpProblem(otp),
    ...configProblems(state.config),
    state.keyProblem ? keyMessageOf(state.keyProblem).ar : orderProblem(step, state.egsState),
  ].filter(problem => problem !== undefined)

/**
 * Absent values become null or an empty list, because JSON would drop undefined fields from the
 * row.
 */
const describe = (data: ZatcaStepData = {}) => ({
  requestId: data.requestId ?? null,
  dispositionMessage: data.dispositionMessage ?? null,
  certificate: data.verification?.certificate ?? null,
  certificateWarnings: data.verification?.warnings ?? [],
  certificateProblems: data.verification?.problems ?? [],
  compliance: data.compliance ?? [],
  expiresAt: data.expiresAt ?? null,
})
