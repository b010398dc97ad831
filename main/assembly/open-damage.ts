import type { Damage } from '#contract/damage.ts'
import { AuthDomainError } from '#contract/domain-error.ts'
import type { AccessServices } from '#main/access/index.ts'
import {
  attempt,
  currentWebRequest,
  type DatabaseRuntime,
  type Handler,
  handler,
} from '#main/runtime/index.ts'

const RIGHT = 'backup.restore'

/**
 * For damage that shows while the shop is open. Open to all, because it may keep everybody from signing in: only then may
 * those go back who have no right to.
 */
export function openDamageHandlers(
  { client }: Pick<DatabaseRuntime, 'client'>,
  { auth, authorization }: Pick<AccessServices, 'auth' | 'authorization'>,
  openRecovery: () => Promise<void>,
): readonly Handler[] {
  function find(): Damage | null {
    if (!client.isDamaged) return null
    if (currentWebRequest()) return { mayGoBack: false, whoMay: [] }
    const user = attempt('access', () => authorization.getAuthenticatedUser())
    if (user?.permissions.includes(RIGHT)) return { mayGoBack: true, whoMay: [] }
    const whoMay = auth.whoCanSignIn(RIGHT)
    return { mayGoBack: whoMay.length === 0, whoMay }
  }
  return [
    handler('damage:find', 'none', find),
    handler('damage:recover', 'none', async () => {
      if (!find()?.mayGoBack) throw new AuthDomainError('AUTH_FORBIDDEN')
      await openRecovery()
    }),
  ]
}
