/*
 * Exports a support report and then tells the user where it is and how to send it. `report`
 * decides between the two views: while it is undefined the dialog explains the export and offers
 * to prepare it, and once it is set the dialog shows the result and a single button to finish.
 * After a failed export the first view stays, now with an alert, and the user can try again.
 */
import { useState } from 'react'
import { ipcClient } from '#bridge/ipc-client.ts'
import { isWebClient } from '#bridge/is-web-client.ts'
import { SITE_LINKS, SUPPORT_EMAIL } from '#common/deployment.ts'
import type { SupportExport } from '#contract/runtime.ts'
import { Alert } from '#renderer/ui/alert.tsx'
import { Button } from '#renderer/ui/button.tsx'
import { common } from '#renderer/ui/common-labels.ts'
import { Dialog } from '#renderer/ui/dialog.tsx'
import { useT } from '#renderer/ui/language.ts'
import { useAction } from '#renderer/ui/use-action.ts'
import { support } from './support-labels.ts'

interface SupportDialogProps {
  readonly onClose: () => void
}

/** Mounted only while open, so its state resets each time. */
export function SupportDialog({ onClose }: SupportDialogProps) {
  const t = useT()
  const [report, setReport] = useState<SupportExport>()
  const { isBusy, error, run } = useAction()
  // The report is set only after the export has succeeded, so a failure can't switch the view.
  // While it runs, `isBusy` disables both buttons and is passed on to the dialog.
  const prepare = () => run(async () => setReport(await ipcClient.support.exportReport()))
  return (
    <Dialog
      open
      onOpenChange={onClose}
      isBusy={isBusy}
      title={t(support.title)}
      footer={
        report ? (
          <Button look="primary" onClick={onClose}>
            {t(support.done)}
          </Button>
        ) : (
          <>
            <Button disabled={isBusy} onClick={onClose}>
              {t(common.cancel)}
            </Button>
            <Button look="primary" disabled={isBusy} onClick={prepare}>
              {t(isBusy ? support.preparing : support.prepare)}
            </Button>
          </>
        )
      }
    >
      {report ? (
        <Saved report={report} />
      ) : (
        <div className="space-y-3">
          <p>{t(support.logs)}</p>
          <p>{t(support.optional)}</p>
          {SITE_LINKS.privacy && (
            <p>
              <PrivacyLink />
            </p>
          )}
          {SUPPORT_EMAIL && (
            <p>
              <bdi dir="ltr" className="font-mono select-text">
                {SUPPORT_EMAIL}
              </bdi>
            </p>
          )}
          {error && <Alert>{t(support.failed)}</Alert>}
        </div>
      )}
    </Dialog>
  )
}

/**
 * The last paragraph is put together from parts: the request to attach the file, the recipient if
 * there is an address, and then either the note about the opened draft or a full stop. The path is
 * set left to right and the address is isolated, so that neither gets jumbled within Arabic text.
 */
function Saved({ report: { filePath, email, mailOpened } }: { readonly report: SupportExport }) {
  const t = useT()
  return (
    <div role="status" className="space-y-3">
      <p>{t(support.saved)}</p>
      <p dir="ltr" className="rounded-medium bg-sunken px-3 py-2 font-mono text-small break-all">
        {filePath}
      </p>
      <p>
        {t(support.attach)}
        {email && (
          <>
            {t(support.recipient)}
            <bdi>{email}</bdi>
          </>
        )}
        {mailOpened ? t(support.draftOpened) : '.'}
      </p>
    </div>
  )
}

/**
 * Shared by the link and the button below, so both look the same.
 */
const LINK_LOOK = 'font-medium text-accent-text underline underline-offset-4'

/**
 * The web client can use an ordinary link in a new tab. Elsewhere the page is opened through
 * `ipcClient`, which is given the name of the page and not its address.
 */
function PrivacyLink() {
  const t = useT()
  if (isWebClient)
    return (
      <a href={SITE_LINKS.privacy} target="_blank" rel="noopener noreferrer" className={LINK_LOOK}>
        {t(support.privacy)}
      </a>
    )
  return (
    <button type="button" onClick={() => ipcClient.support.openSite('privacy')} className={LINK_LOOK}>
      {t(support.privacy)}
    </button>
  )
}
