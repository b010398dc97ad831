/*
 * Lays out the whole pairing screen: the code with its expiry, the address of this desktop, an
 * optional QR code, the steps, and the control that locks phones out. The state comes from one
 * call of usePairing, and the buttons hand their clicks back to it, so code, QR code and server
 * status change together. Parts that wait for the code keep their room with a fixed height, a "…"
 * or an invisible wrapper.
 */
import { QrCode, RefreshCw, Smartphone } from 'lucide-react'
import type { AuthenticatedUser } from '#contract/access.ts'
import { usePermissions } from '#renderer/access/use-permissions.ts'
import { Alert } from '#renderer/ui/alert.tsx'
import { Button } from '#renderer/ui/button.tsx'
import { classes } from '#renderer/ui/classes.ts'
import { CopyButton } from '#renderer/ui/copy-button.tsx'
import { useT } from '#renderer/ui/language.ts'
import { Card } from '#renderer/ui/page.tsx'
import { CodeExpiry } from './code-expiry.tsx'
import { LockOutPhones } from './lock-out-phones.tsx'
import { pairing as labels, PAIRING_STEPS } from './pairing-labels.ts'
import { PhoneServer } from './phone-server.tsx'
import { usePairing } from './use-pairing.ts'

interface PosSyncPanelProps {
  /**
   * Used here for the permission check alone; the pairing calls do not receive it.
   */
  readonly actor: AuthenticatedUser
}

/** Pairs a phone in the shop's network with this desktop. */
export function PosSyncPanel({ actor }: PosSyncPanelProps) {
  const t = useT()
  // Decides whether the lock-out control is rendered at all. The code, the QR code and the address
  // are shown without asking for a permission here.
  const { may } = usePermissions(actor)
  // Opening the panel can itself issue a code, because the first load does so when there is no
  // active code or the server is stopped. isBusy covers that load as well as a pressed button, so
  // both buttons are disabled during either. qr is given only while its code equals the current
  // one: a QR code for 111222 disappears once the status brings 333444. reload goes to the
  // lock-out control, so that the panel reads the status again afterwards.
  const { status, code, qr, isBusy, error, newCode, showQr, reload } = usePairing()
  return (
    <section className="flex flex-col gap-4">
      <div>
        <h2 className="flex items-center gap-2 text-large font-semibold">
          <Smartphone className="size-5 text-quiet" aria-hidden />
          {t(labels.title)}
        </h2>
        <p className="text-quiet">{t(labels.description)}</p>
      </div>
      {error && <Alert>{error}</Alert>}
      <Card className="border-accent text-center">
        <div className="flex flex-col items-center gap-3 p-5">
          <p className="text-quiet">{t(labels.code)}</p>
          <div className="flex flex-wrap items-center justify-center gap-x-6 gap-y-3">
            {code ? (
              <Digits code={code.code} />
            ) : (
              // as high as the digits
              <p className="flex h-13 items-center text-large text-quiet">
                {isBusy ? t(labels.generating) : '…'}
              </p>
            )}
            <Button disabled={isBusy} onClick={newCode}>
              <RefreshCw className={classes(isBusy && 'animate-spin')} aria-hidden />
              {t(labels.newCode)}
            </Button>
          </div>
          <p className="text-quiet">{code ? <CodeExpiry expiresAt={code.expiresAt} /> : '…'}</p>
          <div className={classes(!code && 'invisible')}>
            <CopyButton value={code?.code ?? ''} label={labels.copyCode} copied={labels.copied} />
          </div>
        </div>
        <PhoneServer status={status} />
      </Card>
      <Card className="flex flex-col gap-3 p-5">
        <div className="flex flex-wrap items-center justify-between gap-3">
          <h4 className="font-medium">{t(labels.qr)}</h4>
          <Button disabled={isBusy} onClick={showQr}>
            <QrCode aria-hidden />
            {t(labels.showQr)}
          </Button>
        </div>
        {qr ? (
          <div className="flex flex-wrap items-center gap-5">
            <img src={qr.dataUrl} alt="QR" className="size-45 rounded-small" />
            <div className="flex min-w-60 flex-1 flex-col items-start gap-3">
              <p>
                {t(labels.sameAsCode)} — <bdi className="font-mono font-semibold">{qr.code}</bdi>
              </p>
              <CopyButton value={qr.payload} label={labels.copyQr} copied={labels.copied} />
            </div>
          </div>
        ) : (
          <p className="text-quiet">{t(labels.qrOptional)}</p>
        )}
      </Card>
      <ul className="grid gap-x-6 gap-y-1 rounded-medium bg-sunken px-4 py-3 text-quiet lg:grid-cols-2">
        {PAIRING_STEPS.map(step => (
          <li key={step.en}>{t(step)}</li>
        ))}
      </ul>
      {may('settings.manage') && <LockOutPhones onLockedOut={reload} />}
    </section>
  )
}

/** In two groups, as they are read aloud. What is copied has no gap. */
const Digits = ({ code }: { readonly code: string }) => (
  <p dir="ltr" className="font-mono text-display font-semibold tracking-widest select-all">
    {code.slice(0, 3)}
    <span className="ms-4">{code.slice(3)}</span>
  </p>
)
