/*
 * Copies a branch profile into the shell store; an unconfigured branch leaves the notifications as
 * they are, a configured one removes its own.
 */
import type { BranchProfileSummary } from '#contract/settings.ts'
import { useShellStore } from './shell-store.ts'

/** Updates the header and the notifications. */
export function showBranch({
  name,
  code,
  configured,
}: Pick<BranchProfileSummary, 'name' | 'code' | 'configured'>): void {
  const { setBranch, syncBranchNotifications } = useShellStore.getState()
  setBranch({ name, code })
  syncBranchNotifications(configured)
}
