/*
 * Shows an invoice with demo data, lets it be edited in place or from the toolbar, and can export
 * it as a PDF. Every edit goes through `change`, which turns a patch into new edits; the preview
 * hook then builds a new sheet from them after a pause, and the editable sheet swaps it in. The
 * export takes the last built text, not the page on the screen, so edits still waiting for a
 * rebuild aren't in it. When the build gives an error, the message takes the sheet's place.
 */
import { FileDown, LoaderCircle } from 'lucide-react'
import { useRef, useState } from 'react'
import { isWebClient } from '#bridge/is-web-client.ts'
import type { BusinessTrack } from '#contract/business-track.ts'
import { Alert } from '#renderer/ui/alert.tsx'
import { Button } from '#renderer/ui/button.tsx'
import { useT } from '#renderer/ui/language.ts'
import { BusyLine } from '#renderer/ui/loading.tsx'
import { ListCard, Toolbar } from '#renderer/ui/page.tsx'
import { printing } from '../printing-labels.ts'
import { BuyerVatBar } from './buyer-vat-bar.tsx'
import { DesignChoices } from './design-choices.tsx'
import { designLabels } from './design-labels.ts'
import { DESIGNS } from './designs.ts'
import { hiddenRows } from './hidden-rows.ts'
import {
  addLine,
  applyPatch,
  fieldText,
  lacksBuyerVat,
  type PreviewEdits,
  removeLine,
  typeInto,
} from './preview-edits.ts'
import { EditableSheet, type SheetMemory } from './sheet/editable-sheet.tsx'
import type { FieldKey } from './sheet/field-keys.ts'
import { useSavePdf } from './use-save-pdf.ts'
import { useTemplatePreview } from './use-template-preview.ts'

export interface TemplateLivePanelProps {
  readonly track: BusinessTrack
  readonly canPrint: boolean
}

/** The track's invoice with a demo sale that can be typed into. It creates no sale and stores nothing. */
export function TemplateLivePanel({ track, canPrint }: TemplateLivePanelProps) {
  const t = useT()
  const design = DESIGNS[track]
  // The defaults count on the first render only; later renders keep what was typed.
  const [edits, setEdits] = useState(design.defaultEdits)
  const { profile, sheet, error } = useTemplatePreview(design, edits)
  const pdf = useSavePdf(design.pdfName)
  // A ref and not state, because every scroll event writes to it and must not render the panel
  // again.
  const memory = useRef<SheetMemory>({ scrollTop: 0 })

  // The patch is worked out from the newest edits inside the updater, so two changes before the
  // next render both count. When a patch changes nothing, `applyPatch` returns the same object,
  // the state stays as it is and no rebuild is scheduled.
  const change = (patchOf: (edits: PreviewEdits) => Partial<PreviewEdits>) =>
    setEdits(edits => applyPatch(edits, patchOf(edits)))
  const type = (key: string, text: string) => change(edits => typeInto(edits, key, text))
  // Fills a field and asks for the focus in it. The input need not exist yet, so the key is left
  // in the memory, and the sheet looks for it once the rebuilt document has its controls.
  const showRow = (key: FieldKey, text: string) => {
    memory.current.awaitedField = key
    type(key, text)
  }
  const addItem = () => {
    // The new line goes to the end, so its index is the present length: with two lines, the
    // awaited field is `line.2.name`.
    memory.current.awaitedField = `line.${edits.lines.length}.name`
    change(addLine)
  }
  return (
    <>
      <div>
        <h2 className="text-large font-semibold">{t(design.title)}</h2>
        <p className="text-small text-quiet">{t(design.hint)}</p>
      </div>
      <Toolbar>
        <DesignChoices edits={edits} onChange={patch => change(() => patch)} />
        <Button onClick={addItem}>{t(design.addItem)}</Button>
        {hiddenRows(edits).map(({ key, label, text }) => (
          <Button key={key} onClick={() => showRow(key, text)}>
            {t(label)}
          </Button>
        ))}
        {canPrint && !isWebClient && (
          <Button
            look="primary"
            className="ms-auto"
            disabled={pdf.isBusy || !sheet}
            onClick={() => sheet && pdf.save(sheet.html)}
          >
            {pdf.isBusy ? <LoaderCircle className="animate-spin" /> : <FileDown />}
            {t(pdf.isBusy ? designLabels.saving : designLabels.savePdf)}
          </Button>
        )}
      </Toolbar>
      {pdf.error && <Alert>{pdf.error.message}</Alert>}
      {pdf.result && (
        <p role="status" className="text-quiet wrap-anywhere">
          {t(pdf.result.filePath ? designLabels.saved : designLabels.saveCancelled)}
          <bdi dir="ltr">{pdf.result.filePath}</bdi>
        </p>
      )}
      {lacksBuyerVat(edits) && (
        <BuyerVatBar
          value={edits.buyerVat}
          onValueChange={text => type('buyerVat', text)}
          takesFocus={!sheet}
        />
      )}
      <ListCard>
        {profile && sheet ? (
          <EditableSheet
            title={t(design.sheetTitle)}
            sheet={sheet}
            layout={design.layout}
            memory={memory}
            owner={{
              paymentMethod: edits.paymentMethod,
              // Reads the edits of this render. The sheet keeps the latest owner in a ref, so its
              // long-lived listeners don't answer with old values.
              textOf: key => fieldText(edits, profile, key),
              onInput: type,
              // The chips are drawn when the sheet is mounted again, so the marked one changes
              // after the pause and not at the click.
              onPaymentChange: paymentMethod => change(() => ({ paymentMethod })),
              // For the only line the patch is empty, so the edits stay as they are.
              onRemoveLine: index => change(edits => removeLine(edits, index)),
            }}
          />
        ) : (
          <div className="p-4">
            {error ? <Alert>{error}</Alert> : <BusyLine>{t(printing.loadingPreview)}</BusyLine>}
          </div>
        )}
      </ListCard>
    </>
  )
}
