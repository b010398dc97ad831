/*
 * Has the data file examined and then shows one of two outcomes. A sound file leads to a button
 * that opens the shop again, while a damaged one leads straight to the recovery page.
 */
import { useState } from 'react'
import { ipcClient } from '#bridge/ipc-client.ts'
import { AuthPanel } from '#renderer/access/auth-panel.tsx'
import { Alert } from '#renderer/ui/alert.tsx'
import { Button } from '#renderer/ui/button.tsx'
import { useT } from '#renderer/ui/language.ts'
import { Loaded } from '#renderer/ui/loaded.tsx'
import { useRequest } from '#renderer/ui/use-request.ts'
import { closedShop } from './closed-shop-labels.ts'
import { RecoveryPage } from './recovery-page.tsx'
import { ReopenButton } from './reopen-button.tsx'

/** Stands in the window while the shop is closed because of damage. Its own data come first, and backups after them. */
export function ClosedShopPage() {
  const t = useT()
  // The empty dependency list starts the examination when the page mounts, not on each render.
  const examined = useRequest(() => ipcClient.recovery.examine(), [])
  const { value: shop, error } = examined
  // Set when the user reports that the shop still doesn't open although its file is sound. That
  // button appears only while `mayReopen` is false.
  const [looksFurther, setLookingFurther] = useState(false)
  // While the examination runs, or if it fails without a result, `shop` is undefined and the panel
  // below stays, with any error in it.
  if (shop && (!shop.isSound || looksFurther)) return <RecoveryPage mayReopen={shop.mayReopen} />
  return (
    <AuthPanel
      eyebrow={t(closedShop.closed)}
      title={t(shop ? closedShop.sound : closedShop.checking)}
      description={t(shop ? closedShop.soundMeans : closedShop.checkingMeans)}
    >
      {error && <Alert>{error}</Alert>}
      <Loaded request={examined} label={t(closedShop.reading)}>
        {({ mayReopen }) => (
          <>
            <p className="mb-4">{t(closedShop.ifAgain)}</p>
            <ReopenButton look="primary">{t(closedShop.open)}</ReopenButton>
            {!mayReopen && (
              <Button look="ghost" className="mt-2" onClick={() => setLookingFurther(true)}>
                {t(closedShop.doesNotOpen)}
              </Button>
            )}
          </>
        )}
      </Loaded>
    </AuthPanel>
  )
}
