/*
 * Writes one audit record per sign-in attempt: the outcome 'locked' becomes the action
 * `auth.login.locked`, and a null user leaves `entityId` undefined.
 */
import type { Tx } from '#main/runtime/index.ts'
import { recordChange } from './record-change.ts'

type Outcome = 'success' | 'invalid' | 'disabled' | 'locked' | 'forbidden'

export function recordSignIn(
  tx: Tx,
  outcome: Outcome,
  user: { readonly id: string } | null,
  metadata?: { readonly username: string },
): void {
  recordChange(tx, {
    actor: user,
    action: `auth.login.${outcome}`,
    entity: 'User',
    entityId: user?.id,
    metadata,
  })
}
