/*
 * Shows a supplier's recorded details, the note on its payables account and links to its
 * attachments inside a native details element, so the browser keeps the open state and no React
 * state is needed. The captions and texts come ready from identityOf, whose captions are distinct
 * and can serve as keys. The links are keyed by the supplier's id: another supplier gets a fresh
 * component, with no state left from the one before. A supplier without attachments passes an
 * empty list.
 */
import { ChevronDown } from 'lucide-react'
import type { SafeSupplierSummary } from '#contract/suppliers.ts'
import { ArabicBlock } from '#renderer/ui/arabic-block.tsx'
import { ProcurementAttachmentLinks } from './procurement-attachment-links.tsx'
import { identityOf, payablesNote } from './supplier-identity.ts'

interface SupplierIdentitySummaryProps {
  readonly supplier: SafeSupplierSummary
}

/** A supplier's details and stored papers; closed at first. */
export const SupplierIdentitySummary = ({ supplier }: SupplierIdentitySummaryProps) => (
  <ArabicBlock className="shrink-0">
    <details className="group rounded-medium border">
      <summary className="flex cursor-pointer items-center justify-between gap-3 rounded-medium px-3.5 py-2 font-medium focus-visible:-outline-offset-2">
        <span className="min-w-0 wrap-anywhere">
          بيانات المورد: <bdi>{supplier.name}</bdi>
        </span>
        <ChevronDown className="size-4 shrink-0 text-quiet group-open:rotate-180" aria-hidden />
      </summary>
      <div className="flex flex-col gap-3 border-t px-3.5 py-3">
        <dl className="grid gap-x-6 gap-y-1.5 sm:grid-cols-2">
          {identityOf(supplier).map(([caption, text]) => (
            <div key={caption} className="grid grid-cols-[7rem_1fr] gap-2">
              <dt className="text-quiet">{caption}</dt>
              <dd className="wrap-anywhere">
                <bdi>{text}</bdi>
              </dd>
            </div>
          ))}
        </dl>
        <p className="text-small text-quiet">{payablesNote(supplier)}</p>
        <ProcurementAttachmentLinks key={supplier.id} attachments={supplier.attachments ?? []} />
      </div>
    </details>
  </ArabicBlock>
)
