import type { Damage } from '#contract/damage.ts'
import { Alert } from '#renderer/ui/alert.tsx'
import { Button } from '#renderer/ui/button.tsx'
import { useT } from '#renderer/ui/language.ts'
import { useAction } from '#renderer/ui/use-action.ts'
import { damageLabels, damageText } from './damage-labels.ts'
import { leaveForRecovery } from './use-damage.ts'

/** For the window's sign-in page: damage may keep everybody out. */
export function DamageNotice({ damage }: { readonly damage: Damage }) {
  const t = useT()
  const { isBusy, error, run } = useAction()
  return (
    <>
      <Alert>{error?.message ?? t(damageText(damage))}</Alert>
      {damage.mayGoBack && (
        <Button size="large" disabled={isBusy} onClick={() => run(leaveForRecovery)}>
          {t(damageLabels.lookForBackup)}
        </Button>
      )}
    </>
  )
}
