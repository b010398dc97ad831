/*
 * Shows the search, kind and date filters of the invoice list, with the number of matches beside
 * them. It keeps no state of its own: the controls show the filter they are given, so a change is
 * seen only once the parent has passed the new filter back.
 */
import { Badge } from '#renderer/ui/badge.tsx'
import { ChoiceButtons } from '#renderer/ui/choice-buttons.tsx'
import { common } from '#renderer/ui/common-labels.ts'
import { DateField } from '#renderer/ui/date-field.tsx'
import { fill, useT } from '#renderer/ui/language.ts'
import { Toolbar } from '#renderer/ui/page.tsx'
import { SearchField } from '#renderer/ui/search-field.tsx'
import { invoices } from './invoice-labels.ts'
import type { InvoiceFilter } from './use-invoice-list.ts'

interface InvoiceFilterBarProps {
  readonly filter: InvoiceFilter
  /** The number of matching documents; absent until the first answer. */
  readonly total: number | undefined
  /**
   * Gets just the field that changed, such as `{ kind: 'return' }`, so the owner has to join it to
   * the rest of the filter.
   */
  readonly onChange: (part: Partial<InvoiceFilter>) => void
}

export function InvoiceFilterBar({ filter, total, onChange }: InvoiceFilterBarProps) {
  const t = useT()
  // The count is checked against undefined and not for being truthy, so a search that finds
  // nothing still shows its 0.
  return (
    <div className="flex flex-col gap-2.5">
      <Toolbar>
        <SearchField
          label={t(invoices.search)}
          placeholder={t(invoices.searchPlaceholder)}
          value={filter.search}
          onValueChange={search => onChange({ search })}
        />
        <ChoiceButtons
          label={t(common.kind)}
          options={[
            { value: 'all', text: t(common.all) },
            { value: 'sale', text: t(invoices.sales) },
            { value: 'return', text: t(invoices.returns) },
            { value: 'debit', text: t(invoices.debitNotes) },
          ]}
          value={filter.kind}
          onValueChange={kind => onChange({ kind })}
        />
      </Toolbar>
      <Toolbar>
        <DateField
          label={t(invoices.dateFrom)}
          value={filter.from}
          onValueChange={from => onChange({ from })}
        />
        <span className="text-quiet" aria-hidden>
          –
        </span>
        <DateField label={t(invoices.dateTo)} value={filter.to} onValueChange={to => onChange({ to })} />
        {total !== undefined && (
          <Badge className="ms-auto">{fill(t(invoices.savedCount), { count: total })}</Badge>
        )}
      </Toolbar>
    </div>
  )
}
