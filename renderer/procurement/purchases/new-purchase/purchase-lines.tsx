/*
 * Shows the lines of an invoice below a sticky header with the search, the products that could not
 * be added and the column titles. Typed searches and scans end in the same `add`, so a product
 * gets one line whichever way it comes in. Changes go to the form's store and return as the
 * `lines` prop; nothing about a line is kept here.
 */
import { useMemo, useRef } from 'react'
import { flushSync } from 'react-dom'
import { useStore } from 'zustand'
import type { PurchaseTotals } from '#common/purchase-totals.ts'
import { Alert } from '#renderer/ui/alert.tsx'
import { bringIntoView } from '#renderer/ui/bring-into-view.ts'
import { common } from '#renderer/ui/common-labels.ts'
import { focusFieldById } from '#renderer/ui/field-focus.ts'
import { FormLineGridHeader } from '#renderer/ui/form-line-grid.tsx'
import { useT } from '#renderer/ui/language.ts'
import { purchases } from '../../purchase-labels.ts'
import { isTaxed } from './draft-faults.ts'
import { fieldId, lineFieldId } from './field-ids.ts'
import { LINE_COLUMNS, LineRow } from './line-row.tsx'
import { newPurchase } from './new-purchase-labels.ts'
import { ProductSearch } from './product-search.tsx'
import { type BoughtProduct, type DraftLine, withLineEdit, withProduct } from './purchase-draft.ts'
import type { PurchaseForm } from './purchase-form.ts'
import { useLineScans } from './use-line-scans.ts'

interface PurchaseLinesProps {
  readonly lines: readonly DraftLine[]
  /**
   * Matched to the lines by position, so both must come from the same draft.
   */
  readonly totals: PurchaseTotals | undefined
  readonly marksMissing: boolean
  /** While the invoice is being recorded as it stands. */
  readonly isLocked: boolean
  /**
   * Must be the form whose draft holds `lines`, because edits are written to it.
   */
  readonly form: PurchaseForm
}

/** The invoice's lines, under a search that stays in view while they scroll. */
export function PurchaseLines({ lines, totals, marksMissing, isLocked, form }: PurchaseLinesProps) {
  const t = useT()
  // Made once per form, so `add` stays the same function between renders and the memoized
  // `ProductSearch` is not drawn again for each edit of a line.
  const { add, edit, remove } = useMemo(() => lineActions(form), [form])
  const { lookUps } = form
  const missed = useStore(lookUps.store, ({ missed }) => missed)
  // The alert lists all the texts that were missed, but gives only the reason of the latest.
  const failure = missed.at(-1)?.failure
  const restingPlace = useRef<HTMLTextAreaElement>(null)
  useLineScans({ enabled: !isLocked, lookUps, restingPlace, add })
  return (
    <section aria-label={t(purchases.lines)}>
      {/* a text field, because elsewhere the scanner's reader takes typed digits for a code */}
      <textarea
        ref={restingPlace}
        readOnly
        tabIndex={-1}
        aria-label={t(purchases.lines)}
        className="sr-only"
      />
      <div className="sticky top-0 z-10 bg-raised pt-1">
        <div className="flex items-center gap-4 *:last:grow">
          <h3 className="text-large font-semibold tabular-nums">
            {t(purchases.lines)} {lines.length > 0 && `(${lines.length})`}
          </h3>
          <ProductSearch isLocked={isLocked} lookUps={lookUps} onPick={add} />
        </div>
        {missed.length > 0 && (
          <div key={missed.at(-1)?.shownAt} ref={bringIntoView} className="pt-2">
            <Alert tone="warn" title={failure && t(failure)}>
              {t(newPurchase.notAdded)} <bdi>{missed.map(({ text }) => text).join(', ')}</bdi>{' '}
              <button type="button" className="font-semibold underline" onClick={lookUps.clearMissed}>
                {t(common.close)}
              </button>
            </Alert>
          </div>
        )}
        {lines.length > 0 && (
          <FormLineGridHeader
            columns={LINE_COLUMNS}
            className="border-b px-3 pt-2 pb-1"
            labels={[
              { label: t(common.product) },
              { label: t(common.qty), kind: 'quantity' },
              { label: t(common.price), kind: 'money' },
              { label: t(newPurchase.beforeVat), kind: 'money' },
            ]}
          />
        )}
      </div>
      {lines.length === 0 && <p className="border-b py-6 text-center text-quiet">{t(newPurchase.noLines)}</p>}
      <ol className="*:border-b">
        {lines.map((line, index) => (
          <LineRow
            key={line.product.id}
            line={line}
            number={index + 1}
            isTaxed={isTaxed(totals, index)}
            marksMissing={marksMissing}
            onEdit={edit}
            onRemove={remove}
          />
        ))}
      </ol>
    </section>
  )
}

/**
 * The actions hand `changeLines` a function instead of new lines, so each works on the lines as
 * they are at that moment, even if a look-up answers after other edits. They stay bound to one
 * form: a late answer can't add a line to the next invoice.
 */
function lineActions({ changeLines: change }: PurchaseForm) {
  return {
    // A product found again adds 0: a quantity of "4" stays "4", where a new search or scan makes
    // it "5". A product without a line starts at 1 in either case. The row has to be drawn before
    // the focus moves, since a new line's quantity field doesn't exist until then.
    add(product: BoughtProduct, mayTakeFocus: boolean, isFoundAgain = false) {
      // drawn at once: the next key is already the quantity's
      flushSync(() => change(lines => withProduct(lines, product, isFoundAgain ? 0 : 1)))
      if (mayTakeFocus) focusFieldById(lineFieldId(product.id, 'quantity'))
    },
    edit: (productId: string, edit: Partial<DraftLine>) =>
      change(lines => withLineEdit(lines, productId, edit)),
    // The focus moves first, because the button that was pressed disappears with its row and would
    // leave the focus nowhere. No other line is affected, as a product has only one.
    remove(productId: string) {
      focusFieldById(fieldId('search'))
      change(lines => lines.filter(({ product }) => product.id !== productId))
    },
  }
}
