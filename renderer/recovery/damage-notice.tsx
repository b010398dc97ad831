/*
 * Shows the text of the damage that was found, with a button towards a backup only when mayGoBack
 * is set. The button runs leaveForRecovery, which closes the shop and reloads the window, so a
 * success leaves nothing to do here.
 */
import { Alert } from '#renderer/ui/alert.tsx'
import { Button } from '#renderer/ui/button.tsx'
import { useT } from '#renderer/ui/language.ts'
import { useAction } from '#renderer/ui/use-action.ts'
import { type FoundDamage, findBackup, leaveForRecovery } from './use-damage.ts'

/** For the window's sign-in page: damage may keep everybody out. */
export function DamageNotice({ damage }: { readonly damage: FoundDamage }) {
  const t = useT()
  // A failed attempt puts its message in place of the damage text, and the button can then be
  // pressed again.
  const { isBusy, error, run } = useAction()
  return (
    <>
      <Alert>{error?.message ?? t(damage.text)}</Alert>
      {damage.mayGoBack && (
        <Button size="large" disabled={isBusy} onClick={() => run(leaveForRecovery)}>
          {t(findBackup)}
        </Button>
      )}
    </>
  )
}
