/*
 * Runs the requests for certificates through one gate, which is given the user, the step's name
 * and the work to do, and hands the work its journal subject and the state from before. The
 * manager carries out the exchange, and its result travels back through the gate to the caller.
 * The first step has to be complete before the second, which puts the compliance checks ahead of
 * the production certificate. Renewal also takes the issuance lock and reports its result as a
 * diagnostic.
 */
import type { AuthenticatedUser } from '#contract/access.ts'
import type { ZatcaOtpInput, ZatcaStepResult } from '#contract/zatca-onboarding.ts'
import { type Db, recordDiagnostic } from '#main/runtime/index.ts'
import { describeCertificate } from '../devices/certificates/certificate-token.ts'
import type { OnboardingState, ZatcaManager } from '../devices/manager.ts'
import type { WithIssuanceLock } from '../issuance/issuance-lock.ts'
import { runComplianceChecks } from './compliance-checks.ts'
import { OnboardingGate } from './gate.ts'
import { journal } from './journal.ts'

/** The four steps that ask the tax authority for a certificate. */
export class CertificateSteps {
  readonly #db: Db
  readonly #manager: ZatcaManager
  readonly #withIssuanceLock: WithIssuanceLock
  /**
   * Shared by the four steps, so that one step can be refused while another is running.
   */
  readonly #gate: OnboardingGate

  constructor(db: Db, manager: ZatcaManager, withIssuanceLock: WithIssuanceLock) {
    this.#db = db
    this.#manager = manager
    this.#withIssuanceLock = withIssuanceLock
    this.#gate = new OnboardingGate(db, manager)
  }

  startOnboarding({ deviceId, otp }: ZatcaOtpInput, user: AuthenticatedUser): Promise<ZatcaStepResult> {
    return this.#gate.onboardingStep({ user, step: 'ccsid', deviceId, otp }, () =>
      this.#manager.startOnboarding(deviceId, otp),
    )
  }

  /** Asks for the production certificate only when every sample document has passed. */
  finishOnboarding(deviceId: string, user: AuthenticatedUser): Promise<ZatcaStepResult> {
    return this.#gate.onboardingStep({ user, step: 'pcsid', deviceId }, async subject => {
      const run = await runComplianceChecks(this.#db, this.#manager, deviceId)
      const compliance = run.results
      // Written before the outcome is judged, so a failed run also leaves a row for each sample
      // that was checked.
      for (const { label, passed, errors, warnings } of compliance)
        journal(this.#db, { ...subject, step: 'compliance' }, passed ? 'ok' : 'fail', {
          document: label,
          errors,
          warnings,
        })
      // Returning here keeps the production certificate from being requested. The verdicts go
      // along, so the caller can show which samples failed.
      if (!run.success)
        return { success: false, error: `Compliance checks failed — ${run.error}`, data: { compliance } }
      // The manager's own success or error is kept as it is, with the verdicts added to its data.
      const finished = await this.#manager.finishOnboarding(deviceId)
      return { ...finished, data: { ...finished.data, compliance } }
    })
  }

  /** Both certificates without compliance checks between them, which only the sandbox lets pass. */
  onboard({ deviceId, otp }: ZatcaOtpInput, user: AuthenticatedUser): Promise<ZatcaStepResult> {
    return this.#gate.onboardingStep({ user, step: 'onboard', deviceId, otp }, () =>
      this.#manager.onboard(deviceId, otp),
    )
  }

  /** Holds the issuance lock, so that nothing is signed while the key changes. */
  async renew({ deviceId, otp }: ZatcaOtpInput, user: AuthenticatedUser): Promise<ZatcaStepResult> {
    // The lock is taken outside the gate, so a second renewal waits for its turn. The other way
    // round it would reach the gate during the first one and be refused as a step already running.
    const result = await this.#withIssuanceLock(() =>
      this.#gate.onboardingStep({ user, step: 'renew', deviceId, otp }, async (_, before) => {
        const renewed = await this.#manager.renewProductionCertificate(deviceId, otp)
        // Read again after the renewal, whereas `before` was read ahead of it. Both are needed to
        // name the new certificate and the one it replaced.
        const verification = { certificate: productionCertificate(this.#manager.onboardingState(deviceId)) }
        return {
          ...renewed,
          data: { ...renewed.data, previousCertificate: productionCertificate(before), verification },
        }
      }),
    )
    // Refusals by the gate are logged as warnings too. A step that throws skips both branches and
    // reaches the caller directly.
    if (result.success)
      recordDiagnostic(
        'info',
        'zatca',
        `production CSID renewed (expires ${result.data.expiresAt ?? 'unknown'})`,
      )
    else recordDiagnostic('warn', 'zatca', `CSID renewal failed: ${result.error}`)
    return result
  }
}

const productionCertificate = (state: OnboardingState | undefined) =>
  describeCertificate(state?.egsState.productionCertificate)
