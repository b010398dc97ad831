/*
 * Collects the filters of the procurement report and hands an export to DesktopExport. The block's
 * one ReportFilter is the state behind every control, and an edit replaces a single field of it.
 * The filter becomes a query inside the build callback, so an incomplete period is refused when
 * the export is built and not while the user is still typing. The result of the IPC call goes to
 * DesktopExport, and showError is passed through to it untouched.
 */
import { ChevronDown } from 'lucide-react'
import { memo, useState } from 'react'
import { ipcClient } from '#bridge/ipc-client.ts'
import { localDayOf } from '#common/local-day-of.ts'
import type { SafeSupplierSummary } from '#contract/suppliers.ts'
import { ArabicBlock } from '#renderer/ui/arabic-block.tsx'
import { DayField } from '#renderer/ui/day-field.tsx'
import { Field } from '#renderer/ui/field.tsx'
import { TextField } from '#renderer/ui/form-fields.tsx'
import { type Option, Select } from '#renderer/ui/select.tsx'
import { useMedia } from '#renderer/ui/use-media.ts'
import { ProcurementProductFilter } from '../procurement-product-filter.tsx'
import { DesktopExport } from './desktop-export.tsx'
import { monthSoFar, type ReportFilter, reportQueryOf } from './report-filter.ts'

interface ReportExportBlockProps {
  readonly suppliers: readonly SafeSupplierSummary[]
  readonly showError: (message: string | undefined) => void
}

/**
 * The type makes the compiler refuse a status that the query doesn't know, but it won't report one
 * that is absent from this list. The order here is the order in the select.
 */
const PAYMENT_STATUSES: Option<ReportFilter['paymentStatus']>[] = [
  { value: 'all', text: 'الكل' },
  { value: 'paid', text: 'مدفوع' },
  { value: 'partial', text: 'جزئي' },
  { value: 'unpaid', text: 'آجل' },
  { value: 'credit', text: 'رصيد لنا' },
]

/** Exports the procurement report. In a low window it starts folded, to leave room for the list. */
export const ReportExportBlock = memo(function ReportExportBlock({
  suppliers,
  showError,
}: ReportExportBlockProps) {
  // At the usual 16px font, 54rem is a window height of 864px. React writes the open attribute
  // only when this value changes, so a user's own folding or unfolding lasts until the window
  // crosses that height.
  const hasRoom = useMedia('(min-height: 54rem)')
  // The function runs once, at mount, so the period starts as this month up to today and doesn't
  // move by itself when the day changes. The day is the local one, as the day fields expect.
  const [filter, setFilter] = useState(() => monthSoFar(localDayOf(new Date())))
  // Builds on the filter of the current render, so two calls in one event would lose the first
  // edit. A handler that has to change two fields must pass both in one call.
  const change = (edit: Partial<ReportFilter>) => setFilter({ ...filter, ...edit })
  return (
    <ArabicBlock>
      <details open={hasRoom} className="group rounded-medium border bg-raised">
        <summary className="flex items-center justify-between gap-3 rounded-medium px-4 py-2 font-medium focus-visible:-outline-offset-2">
          تقارير المشتريات — مرشحات تصدير PDF وExcel
          <ChevronDown className="size-4 shrink-0 text-quiet group-open:rotate-180" aria-hidden />
        </summary>
        <div className="grid grid-cols-4 items-start gap-x-3 gap-y-2 px-4 pb-3 [&_select]:overflow-hidden [&_select]:whitespace-nowrap">
          <DayField
            kind="filter"
            label="من تاريخ"
            value={filter.from}
            onValueChange={from => change({ from })}
          />
          <DayField kind="filter" label="إلى تاريخ" value={filter.to} onValueChange={to => change({ to })} />
          <Field label="المورد">
            {control => (
              <Select
                {...control}
                options={[
                  { value: '', text: 'جميع الموردين' },
                  ...suppliers.map(({ id, name }) => ({ value: id, text: name })),
                ]}
                value={filter.supplierId}
                onValueChange={supplierId => change({ supplierId })}
              />
            )}
          </Field>
          <TextField
            label="الفرع"
            maxLength={120}
            value={filter.branchName}
            onValueChange={branchName => change({ branchName })}
          />
          <div className="col-span-full grid grid-cols-[3fr_1fr_auto] items-start gap-3">
            <ProcurementProductFilter
              value={filter.productId}
              onChange={productId => change({ productId })}
            />
            <Field label="حالة السداد">
              {control => (
                <Select
                  {...control}
                  options={PAYMENT_STATUSES}
                  value={filter.paymentStatus}
                  onValueChange={paymentStatus => change({ paymentStatus })}
                />
              )}
            </Field>
            <div className="pt-7.5">
              <DesktopExport
                build={() => ipcClient.purchases.exportData(reportQueryOf(filter))}
                showError={showError}
              />
            </div>
          </div>
        </div>
      </details>
    </ArabicBlock>
  )
})
