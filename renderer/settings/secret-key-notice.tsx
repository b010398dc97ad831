/*
 * Asks whether the secrets key is in trouble and, if so, shows a warning with the next step.
 * Trouble that is not lasting gets the advice to restart, while lasting trouble gets a button that
 * opens a confirmation. Confirming renews the key and asks for the trouble again, and the answer
 * decides whether the warning stays.
 */
import { useState } from 'react'
import { ipcClient } from '#bridge/ipc-client.ts'
import { Alert } from '#renderer/ui/alert.tsx'
import { Button } from '#renderer/ui/button.tsx'
import { ConfirmActionDialog } from '#renderer/ui/confirm-action-dialog.tsx'
import { useT } from '#renderer/ui/language.ts'
import { useAction } from '#renderer/ui/use-action.ts'
import { useRequest } from '#renderer/ui/use-request.ts'
import { lostConnections, secretKey } from './secret-key-labels.ts'

/** Tells administrators the way on when the system refuses the master key. */
export function SecretKeyNotice() {
  const t = useT()
  const { value: trouble, reload } = useRequest(ipcClient.secretKey.findTrouble, [])
  const renewing = useAction()
  const [isAsking, setAsking] = useState(false)
  // Has to come after the hooks, since React needs them called in the same order on every render.
  if (!trouble) return null

  const renew = () =>
    renewing.run(async () => {
      // If this rejects, the lines after it are skipped, so the dialog stays open and can show the
      // error.
      await ipcClient.secretKey.renew()
      setAsking(false)
      await reload()
    })
  // The translated names also serve as React keys in the list, so two connections must not share a
  // text.
  const lost = trouble.connections.map(connection => t(lostConnections[connection]))
  return (
    <Alert tone="warn" title={t(secretKey.title)}>
      {t(secretKey.cause)} {!trouble.isLasting && t(secretKey.restart)}
      <bdi dir="ltr" className="mt-1 block text-small">
        {trouble.reason}
      </bdi>
      {trouble.isLasting && (
        <Button className="mt-2" onClick={() => setAsking(true)}>
          {t(secretKey.renew)}
        </Button>
      )}
      <ConfirmActionDialog
        open={isAsking}
        title={t(secretKey.renew)}
        description={
          <>
            {t(lost.length > 0 ? secretKey.afterwards : secretKey.nothing)}
            {lost.map(name => (
              <span key={name} className="block ps-3">
                – {name}
              </span>
            ))}
            <span className="mt-2 block">{t(secretKey.kept)}</span>
          </>
        }
        actionLabel={t(secretKey.renew)}
        busyLabel={t(secretKey.renewing)}
        isSubmitting={renewing.isBusy}
        error={renewing.error?.message}
        onOpenChange={setAsking}
        onConfirm={renew}
      />
    </Alert>
  )
}
