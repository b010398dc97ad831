/*
 * Shows what an import would do before it is confirmed: row counts, the choices for duplicates and
 * stock, and the rows most in need of attention. The counts cover what the preview reports for the
 * file, while the list below is sorted by severity and cut short. The choices belong to the
 * caller, and each change is passed up as a complete new set.
 */
import type {
  ProductImportChoices,
  ProductImportPreviewResult,
  ProductImportPreviewRow,
} from '#contract/product-import.ts'
import { Badge } from '#renderer/ui/badge.tsx'
import { Field } from '#renderer/ui/field.tsx'
import { useT } from '#renderer/ui/language.ts'
import { Select } from '#renderer/ui/select.tsx'
import { products } from '../product-labels.ts'
import { BeforeVatNote } from './before-vat-note.tsx'
import { Counts } from './counts.tsx'
import { RowMessages } from './row-messages.tsx'
import { StockChoice } from './stock-choice.tsx'

/**
 * The cut is made after sorting, so a lone error in row 900 still appears at the top of the list.
 */
const SHOWN_ROWS = 30
/**
 * Indexed directly by a row's status, so each status the preview can give needs an entry here.
 */
const STATUSES = {
  valid: { tone: 'good', label: { en: 'valid', ar: 'صالح' } },
  warning: { tone: 'warn', label: { en: 'warning', ar: 'تحذير' } },
  error: { tone: 'bad', label: { en: 'error', ar: 'خطأ' } },
} as const

interface PreviewStepProps {
  readonly preview: ProductImportPreviewResult
  readonly choices: ProductImportChoices
  /**
   * Locks the choices while a request runs, so they can't change under a preview that is still
   * being made.
   */
  readonly isBusy: boolean
  /**
   * Gets the whole set with one choice replaced, never just the changed part; the caller can store
   * it as it is.
   */
  readonly onChoose: (choices: ProductImportChoices) => void
}

/** Previews the file's rows, and lets the user choose how duplicates are handled. */
export function PreviewStep({ preview, choices, isBusy, onChoose }: PreviewStepProps) {
  const t = useT()
  // Both duplicate settings, for SKU and for barcode, offer these same three modes. `as const`
  // keeps the values as literal types, so the chosen one fits `ProductImportChoices`.
  const options = [
    { value: 'skip', text: t(products.modeSkip) },
    { value: 'update', text: t(products.modeUpdate) },
    { value: 'fail', text: t(products.modeFail) },
  ] as const
  return (
    <>
      <div>
        <p>
          <Counts
            of={[
              [products.totalRows, preview.totalRows],
              [products.validRows, preview.validRows],
              [products.warningRows, preview.warningRows],
              [products.errorRows, preview.errorRows, true],
            ]}
          />
        </p>
        <p className="text-quiet">
          <Counts
            of={[
              [products.duplicateSkuRows, preview.duplicateSkuRows],
              [products.duplicateBarcodeRows, preview.duplicateBarcodeRows],
            ]}
          />
        </p>
      </div>
      <BeforeVatNote />
      <div className="grid grid-cols-2 gap-4">
        {(['duplicateSkuMode', 'duplicateBarcodeMode'] as const).map(mode => (
          <Field key={mode} label={t(products[mode])}>
            {control => (
              <Select
                {...control}
                options={options}
                value={choices[mode]}
                disabled={isBusy}
                onValueChange={chosen => onChoose({ ...choices, [mode]: chosen })}
              />
            )}
          </Field>
        ))}
      </div>
      <StockChoice preview={preview} choices={choices} isBusy={isBusy} onChoose={onChoose} />
      <ul className="min-h-0 divide-y overflow-y-auto rounded-medium border">
        {worstFirst(preview.rows)
          .slice(0, SHOWN_ROWS)
          .map(({ rowNumber, values, status, messages, labels }) => (
            <li key={rowNumber} className="flex items-baseline gap-3 px-4 py-1.5">
              <span className="min-w-8 text-quiet tabular-nums">{rowNumber}</span>
              <Badge tone={STATUSES[status].tone}>{t(STATUSES[status].label)}</Badge>
              <span className="max-w-36 shrink-0 truncate text-small font-medium">
                <bdi>{values.sku}</bdi>
              </span>
              <span className="min-w-0 text-small wrap-anywhere">
                <RowMessages labels={labels} message={messages.join('; ')} />
              </span>
            </li>
          ))}
      </ul>
    </>
  )
}

/** Only a few rows are shown, so errors and warnings come first. */
function worstFirst(rows: readonly ProductImportPreviewRow[]): ProductImportPreviewRow[] {
  // The position is the sort rank: error 0, warning 1, valid 2. A status not listed would get -1
  // and come before the errors.
  const order = ['error', 'warning', 'valid']
  // `toSorted` returns a copy, leaving the preview's readonly rows alone, and it is stable: rows
  // of equal status keep their order. Rows 1 valid, 2 error, 3 warning, 4 error come out as 2, 4,
  // 3, 1.
  return rows.toSorted((one, other) => order.indexOf(one.status) - order.indexOf(other.status))
}
