/*
 * Offers two dates and a button that exports the archive, then shows how it went. The dates are
 * kept as the fields' text and translated when the export starts. A finished call, even a
 * cancelled one, becomes an outcome line, while a failed call shows up as the action's error. The
 * button is disabled while an export runs.
 */
import { Archive } from 'lucide-react'
import { useState } from 'react'
import { ipcClient } from '#bridge/ipc-client.ts'
import type { ZatcaArchiveExport } from '#contract/zatca-monitor.ts'
import { Alert } from '#renderer/ui/alert.tsx'
import { Button } from '#renderer/ui/button.tsx'
import { DateField } from '#renderer/ui/date-field.tsx'
import { Toolbar } from '#renderer/ui/page.tsx'
import { useAction } from '#renderer/ui/use-action.ts'
import { type Outcome, OutcomeLine } from '../outcome-line.tsx'
import { Box } from '../portal-pieces.tsx'

/** Exports the e-invoices of some days into a folder that the user chooses. */
export function ArchiveBox() {
  // Empty means no date on this side. Both fields start that way, so an export without any input
  // sends null for both.
  const [from, setFrom] = useState('')
  const [to, setTo] = useState('')
  const [outcome, setOutcome] = useState<Outcome>()
  const { isBusy, error, run } = useAction()
  const exportArchive = () =>
    run(async () => {
      // Removed before the call, so that the previous result isn't shown while the new export
      // runs, or next to its error.
      setOutcome(undefined)
      // An empty date is sent as null: with only the first date filled in, the request has that
      // date as `from` and null as `to`.
      setOutcome(archiveOutcome(await ipcClient.zatca.exportArchive({ from: from || null, to: to || null })))
    })
  return (
    <Box title="أرشيف الفوترة الإلكترونية">
      <p className="text-small text-quiet">
        يصدّر ملفات XML الموقّعة والمعتمدة كما هي، وكل ردود الهيئة، وسجل التدقيق، مع بصمة SHA-256 لكل ملف.
        الفواتير الصادرة لا يمكن حذفها أو تعديلها، ويجب الاحتفاظ بالسجلات 6 سنوات على الأقل من نهاية الفترة
        الضريبية.
      </p>
      <Toolbar>
        <DateField label="من" value={from} onValueChange={setFrom} />
        <DateField label="إلى" value={to} onValueChange={setTo} />
        <Button disabled={isBusy} onClick={exportArchive}>
          <Archive />
          {isBusy ? 'جارٍ التصدير…' : 'تصدير الأرشيف'}
        </Button>
      </Toolbar>
      {error && <Alert>{error.message}</Alert>}
      {outcome && <OutcomeLine {...outcome} />}
    </Box>
  )
}

/**
 * An export that wasn't saved is reported as cancelled before any count is read. The unsigned
 * invoices are mentioned only if there are some: with `failed` at 2 the brackets end with that
 * count, with 0 they end after the cleared ones. The text stops at a colon because the folder
 * follows separately as `path`.
 */
function archiveOutcome(archive: ZatcaArchiveExport): Outcome {
  if (!archive.saved) return { tone: 'bad', text: 'أُلغي التصدير.' }
  const { invoices, signed, cleared, failed, folder } = archive
  const unsigned = failed > 0 ? `، ${failed} لم تُوقّع` : ''
  return {
    tone: 'good',
    text: `تم تصدير ${invoices} فاتورة (${signed} XML موقّع، ${cleared} XML معتمد من الهيئة${unsigned}) إلى: `,
    path: folder,
  }
}
