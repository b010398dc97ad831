import type { Damage } from '#contract/damage.ts'
import { AuthDomainError } from '#contract/domain-error.ts'
import type { AccessServices } from '#main/access/index.ts'
import {
  currentWebRequest,
  type DatabaseRuntime,
  type Handler,
  handler,
  nowMs,
  unlessDamaged,
} from '#main/runtime/index.ts'

const RIGHT = 'backup.restore'
/** The window asks every few seconds, and a failing disk can take as long for each answer. */
const ANSWER_KEPT_MS = 60_000

/**
 * For damage that shows while the shop is open. Open to all, because it may keep everybody from signing in: only then may
 * those go back who have no right to.
 */
export function openDamageHandlers(
  { client }: Pick<DatabaseRuntime, 'client'>,
  { auth, authorization }: Pick<AccessServices, 'auth' | 'authorization'>,
  openRecovery: () => Promise<void>,
): readonly Handler[] {
  let lastAnswer: { readonly whoMay: string[]; readonly at: number } | undefined
  function whoMayRestore(): string[] {
    if (!lastAnswer || nowMs() - lastAnswer.at >= ANSWER_KEPT_MS)
      lastAnswer = { whoMay: auth.whoCanSignIn(RIGHT), at: nowMs() }
    return lastAnswer.whoMay
  }

  function find(): Damage | null {
    if (!client.isDamaged) return null
    if (currentWebRequest()) return { mayGoBack: false, whoMay: [] }
    const user = unlessDamaged(() => authorization.getAuthenticatedUser())
    if (user?.permissions.includes(RIGHT)) return { mayGoBack: true, whoMay: [] }
    const whoMay = whoMayRestore()
    return { mayGoBack: whoMay.length === 0, whoMay }
  }
  return [
    handler('damage:find', 'none', find),
    handler('damage:recover', 'none', async () => {
      lastAnswer = undefined
      if (!find()?.mayGoBack) throw new AuthDomainError('AUTH_FORBIDDEN')
      await openRecovery()
    }),
  ]
}
