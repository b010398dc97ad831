/*
 * Renders the controls for printers, paper width, copies, default format and automatic printing as
 * one part of a larger form. It keeps no state: each control shows a value of the draft and
 * reports an edit as a part with just the changed field, which the caller merges into the next
 * draft. The controls come in a fragment and carry column spans, so the caller has to put them
 * into a grid.
 */
import type { PrinterSummary } from '#contract/printing.ts'
import { Checkbox } from '#renderer/ui/checkbox.tsx'
import { Field } from '#renderer/ui/field.tsx'
import { NumberField } from '#renderer/ui/form-fields.tsx'
import { type Label, useT } from '#renderer/ui/language.ts'
import { Select } from '#renderer/ui/select.tsx'
import { formatOptions } from './format-options.ts'
import { printing } from './printing-labels.ts'
import type { DraftProps } from './settings-draft.ts'

interface PrinterFieldsProps extends DraftProps {
  readonly printers: readonly PrinterSummary[]
  readonly labels?: PrinterLabels
}

/**
 * A caller replaces these texts as a whole set. Only the hint may be left out, and the checkbox
 * then has no description.
 */
type PrinterLabels = Readonly<
  Record<
    | 'thermalPrinter'
    | 'a4Printer'
    | 'systemDefault'
    | 'defaultFormat'
    | 'thermalWidth'
    | 'copies'
    | 'autoPrint',
    Label
  >
> & { readonly autoPrintHint?: Label }

/** Where and how documents are printed. */
export function PrinterFields({ draft, onChange, printers, labels = printing }: PrinterFieldsProps) {
  const t = useT()
  // `key` is both the field read from the draft and the one written back. With no printers listed
  // and 'Till-2' saved, the options are '' and 'Till-2', the latter under its raw name because no
  // display name is known. An empty choice matches the first option, so nothing is added for it.
  function printerField(key: 'thermalPrinterName' | 'a4PrinterName', label: Label) {
    const chosen = draft[key]
    const options = [
      { value: '', text: t(labels.systemDefault) },
      ...printers.map(({ name, displayName }) => ({ value: name, text: displayName })),
    ]
    // the saved printer stays chosen when it isn't listed: it may be unplugged, and a browser lists none
    if (!options.some(({ value }) => value === chosen)) options.push({ value: chosen, text: chosen })
    return (
      <Field label={t(label)} className="sm:col-span-3">
        {control => (
          <Select
            {...control}
            options={options}
            value={chosen}
            onValueChange={name => onChange({ [key]: name })}
          />
        )}
      </Field>
    )
  }
  // Hands the typed text on unparsed, so the draft can hold an empty or half-typed number. It
  // becomes a number in settingsUpdateOf.
  const numberField = (key: 'thermalPaperWidthMm' | 'copies', label: Label) => (
    <div className="sm:col-span-2">
      <NumberField
        label={t(label)}
        error={undefined}
        value={draft[key]}
        onValueChange={text => onChange({ [key]: text })}
      />
    </div>
  )
  return (
    <>
      {printerField('thermalPrinterName', labels.thermalPrinter)}
      {printerField('a4PrinterName', labels.a4Printer)}
      <Field label={t(labels.defaultFormat)} className="sm:col-span-2">
        {control => (
          <Select
            {...control}
            options={formatOptions(t)}
            value={draft.defaultFormat}
            onValueChange={defaultFormat => onChange({ defaultFormat })}
          />
        )}
      </Field>
      {numberField('thermalPaperWidthMm', labels.thermalWidth)}
      {numberField('copies', labels.copies)}
      <Checkbox
        className="col-span-full"
        description={labels.autoPrintHint && t(labels.autoPrintHint)}
        checked={draft.autoPrintOnComplete}
        onCheckedChange={autoPrintOnComplete => onChange({ autoPrintOnComplete })}
      >
        {t(labels.autoPrint)}
      </Checkbox>
    </>
  )
}
