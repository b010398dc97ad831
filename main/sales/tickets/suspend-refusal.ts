import { AuthDomainError } from '#contract/domain-error.ts'
import { saleMessages } from '#contract/messages/sale-messages.ts'
import { type RequestRouter, safely } from '#main/runtime/index.ts'

const CHANNEL = 'sales:suspend'

/** The register suspends no carts, so this channel isn't in the channel table. Whoever still calls it is told why. */
export function registerSuspendRefusal(router: RequestRouter): void {
  router.handle(CHANNEL, () =>
    safely(CHANNEL, () => {
      throw new AuthDomainError('AUTH_FORBIDDEN', saleMessages.suspendRemoved)
    }),
  )
}
