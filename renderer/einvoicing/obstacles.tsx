import type { ZatcaStatus } from '#contract/zatca-status.ts'
import { Alert } from '#renderer/ui/alert.tsx'
import { obstacles } from './portal-labels.ts'

/** What keeps the device from onboarding and sending, whatever the user types. */
export const obstaclesOf = ({ stateUnreadable, gatewayProblem }: ZatcaStatus) => [
  ...(stateUnreadable ? [obstacles.unreadable] : []),
  ...(gatewayProblem ? [obstacles[gatewayProblem]] : []),
]

export const Obstacles = ({ status }: { readonly status: ZatcaStatus }) =>
  obstaclesOf(status).map(({ title, text }) => (
    <Alert key={title} title={title}>
      {text}
    </Alert>
  ))
