/*
 * Offers the choices that lie outside the sheet and reports each as a patch with a single field.
 * No choice is kept here: a button or option shows as chosen only once the caller has merged the
 * patch and passed the new edits back.
 */
import { ChoiceButtons } from '#renderer/ui/choice-buttons.tsx'
import { common } from '#renderer/ui/common-labels.ts'
import { useT } from '#renderer/ui/language.ts'
import { Select } from '#renderer/ui/select.tsx'
import { designLabels } from './design-labels.ts'
import type { PreviewEdits } from './preview-edits.ts'

interface DesignChoicesProps {
  /**
   * `orderType` also decides whether its selector is there at all. Retail edits lack it, so the
   * selector is left out, and nothing here can add it.
   */
  readonly edits: PreviewEdits
  /**
   * Receives only the changed field, such as `{ invoiceKind: 'standard' }`, so the caller must
   * merge it into the edits and not replace them.
   */
  readonly onChange: (patch: Partial<PreviewEdits>) => void
}

/** What is chosen outside the sheet: the kind of invoice, and a café's order type. */
export function DesignChoices({ edits, onChange }: DesignChoicesProps) {
  const t = useT()
  return (
    <>
      <ChoiceButtons
        label={t(common.kind)}
        options={[
          { value: 'simplified', text: t(designLabels.simplified) },
          { value: 'standard', text: t(designLabels.standard) },
        ]}
        value={edits.invoiceKind}
        onValueChange={invoiceKind => onChange({ invoiceKind })}
      />
      {edits.orderType && (
        <div className="flex items-center gap-2">
          <label htmlFor="design-order-type" className="whitespace-nowrap text-quiet">
            {t(designLabels.orderType)}
          </label>
          <Select
            id="design-order-type"
            className="min-w-28"
            options={[
              { value: 'dine-in', text: t(designLabels.dineIn) },
              { value: 'takeaway', text: t(designLabels.takeaway) },
              { value: 'delivery', text: t(designLabels.delivery) },
            ]}
            value={edits.orderType}
            onValueChange={orderType => onChange({ orderType })}
          />
        </div>
      )}
    </>
  )
}
