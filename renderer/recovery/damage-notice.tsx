import { Alert } from '#renderer/ui/alert.tsx'
import { Button } from '#renderer/ui/button.tsx'
import { useT } from '#renderer/ui/language.ts'
import { useAction } from '#renderer/ui/use-action.ts'
import { damageLabels, damageText } from './damage-labels.ts'
import { leaveForRecovery, useDamage } from './use-damage.ts'

/** For the window's sign-in page: damage may keep everybody out. */
export function DamageNotice() {
  const t = useT()
  const damage = useDamage()
  const { isBusy, error, run } = useAction()
  if (!damage) return null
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
