import type { ZatcaStatus } from '#contract/zatca-status.ts'
import { Alert } from '#renderer/ui/alert.tsx'
import { obstacles } from './portal-labels.ts'

interface Obstacle {
  readonly title: string
  readonly text: string
  /** Where the portal's Arabic isn't enough: every shop without its keys must understand it. */
  readonly en?: string
}

/** What keeps the device from onboarding and sending, whatever the user types. */
export const obstaclesOf = ({ keyProblem, gatewayProblem }: ZatcaStatus): readonly Obstacle[] => [
  ...(keyProblem ? [obstacles[keyProblem]] : []),
  ...(gatewayProblem ? [obstacles[gatewayProblem]] : []),
]

export const Obstacles = ({ status }: { readonly status: ZatcaStatus }) =>
  obstaclesOf(status).map(({ title, text, en }) => (
    <Alert key={title} title={title}>
      {text}
      {en && (
        <span lang="en" dir="ltr" className="block">
          {en}
        </span>
      )}
    </Alert>
  ))
