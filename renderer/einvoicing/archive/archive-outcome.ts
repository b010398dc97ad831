/*
 * Turns the result of an archive export into its outcome line: a cancellation if nothing was
 * saved, otherwise the counts, with the folder passed separately as `path`.
 */
import type { ZatcaArchiveExport } from '#contract/zatca-monitor.ts'
import type { Outcome } from '../outcome-line.tsx'

export function archiveOutcome(archive: ZatcaArchiveExport): Outcome {
  if (!archive.saved) return { tone: 'bad', text: 'أُلغي التصدير.' }
  const { invoices, signed, cleared, failed, folder } = archive
  const unsigned = failed > 0 ? `، ${failed} لم تُوقّع` : ''
  return {
    tone: 'good',
    text: `تم تصدير ${invoices} فاتورة (${signed} XML موقّع، ${cleared} XML معتمد من الهيئة${unsigned}) إلى: `,
    path: folder,
  }
}
