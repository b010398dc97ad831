/*
 * Leads a device through its linking by showing the one step that its certificate calls for: none
 * leads to the compliance request, a compliance certificate to the production request, and a
 * production one to the renewal box. An obstacle takes the place of the step, whichever it is. A
 * status that `canLinkAnew` accepts gets the set-up form instead of all this.
 */
import { CircleCheck } from 'lucide-react'
import { formatDate } from '#renderer/ui/format-date.ts'
import { InSight } from '../in-sight.tsx'
import { obstaclesOf } from '../obstacles.tsx'
import { portal } from '../portal-labels.ts'
import { Box, InfoRows } from '../portal-pieces.tsx'
import { canLinkAnew, type TabProps } from '../portal-status.ts'
import { RenewCertificateBox } from '../renewal/renew-certificate-box.tsx'
import { certificateLife } from '../renewal/renewal-texts.ts'
import { DeviceSetupForm } from './device-setup-form.tsx'
import { ComplianceStep, ProductionStep } from './onboarding-steps.tsx'
import { onboarding } from './setup-labels.ts'
import { StatusCards } from './status-cards.tsx'

/** The device's certificate decides which step is due; nothing here remembers one. */
export function OnboardingTab(props: TabProps) {
  const { status, renewalMessage } = props
  const { certificate } = status
  if (canLinkAnew(status))
    return (
      <section aria-label={portal.linkAgain}>
        <DeviceSetupForm onSuccess={props.onRefresh} />
      </section>
    )
  // No certificate at all also counts as due, since undefined isn't 'production'. A production
  // certificate with 20 days left is due, one with 31 days or without an expiry date isn't.
  const isStepDue =
    certificate?.type !== 'production' || certificateLife(certificate.expiresAt, Date.now()).isDue
  // The steps are brought into view only if the user can act on them, or if there is a renewal
  // message to read. The message needs its own condition: a freshly renewed certificate is
  // normally no longer due.
  const needsAttention = (isStepDue && obstaclesOf(status).length === 0) || renewalMessage !== undefined
  return (
    <>
      <StatusCards stage={certificate?.type ?? 'none'} />
      <InSight when={needsAttention}>
        <Box title={onboarding.steps}>
          <DueStep {...props} />
        </Box>
      </InSight>
      {certificate && (
        <Box title={onboarding.certificate}>
          <InfoRows
            rows={[
              [onboarding.type, onboarding[certificate.type]],
              [onboarding.issuedOn, formatDate(certificate.createdAt)],
              [onboarding.expiresOn, certificate.expiresAt ? formatDate(certificate.expiresAt) : '—'],
            ]}
          />
        </Box>
      )}
    </>
  )
}

/**
 * The order of the checks matters: obstacles come first, so they hold back the renewal as well as
 * the two linking steps. Only the first obstacle is named.
 */
function DueStep(props: TabProps) {
  const { status } = props
  // nobody is sent for a one-time password that can't be used
  const [obstacle] = obstaclesOf(status)
  if (obstacle) return <p className="text-bad">{`${onboarding.blocked}: ${obstacle.title}.`}</p>
  if (!status.certificate) return <ComplianceStep {...props} />
  if (status.certificate.type === 'compliance') return <ProductionStep {...props} />
  // Only a production certificate gets this far. The renewal box is shown even when no renewal is
  // due.
  return (
    <>
      <h3 className="flex items-center gap-2 font-semibold text-good">
        <CircleCheck className="size-4.5" aria-hidden />
        {onboarding.complete}
      </h3>
      <p className="text-quiet">{onboarding.completeText}</p>
      <RenewCertificateBox {...props} />
    </>
  )
}
