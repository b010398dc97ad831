/*
 * Lays out what was sold and what it came to: the lines with their modifiers on one side, the
 * totals and the way the document was settled on the other. The amounts come from the sale as they
 * are; only the split into money and account is worked out, by two shared helpers.
 */
import { settledAmounts } from '#common/documents/settled-amounts.ts'
import { formatMoney } from '#common/format-money.ts'
import { settlementOf } from '#common/settlement.ts'
import type { SafeSaleSummary } from '#contract/sale-record.ts'
import { ProductName } from '#renderer/catalog/product-name.tsx'
import { classes } from '#renderer/ui/classes.ts'
import { common } from '#renderer/ui/common-labels.ts'
import { type Label, useT } from '#renderer/ui/language.ts'
import { invoices } from './invoice-labels.ts'

/** A document's lines beside its totals. Amounts are right-aligned in Arabic too, like those of tables. */
export function InvoiceAmounts({ sale }: { readonly sale: SafeSaleSummary }) {
  // Splits the settlement into what was received and what went on account. Both parts go on to
  // `settledAmounts`, which turns them, with the kind of document and the change, into labelled
  // rows.
  const { received, onAccount } = settlementOf(sale)
  const { money, account } = settledAmounts({
    docKind: sale.kind,
    amountPaid: received,
    onAccount,
    change: sale.change,
  })
  // Each line takes over the two columns of its list through a subgrid, so the amounts line up
  // across products. A modifier shows its quantity only above 1 and its price only above 0: one
  // free extra is just its name, while two at 1.50 add ×2 and the price of one. The settlement
  // rows are keyed by their English label, so no two of them may share it; a row without an amount
  // shows as 0.
  return (
    <div className="grid items-start gap-4 tabular-nums md:grid-cols-[1fr_16rem]">
      <ul className="grid grid-cols-[minmax(0,1fr)_auto] gap-x-4 divide-y rounded-medium border">
        {sale.lines.map(({ id, productName, productNameAr, quantity, unitPrice, modifiers, lineTotal }) => (
          <li key={id} className="col-span-full grid grid-cols-subgrid items-center px-4 py-2">
            <div>
              <p className="wrap-anywhere">
                <ProductName name={productName} nameAr={productNameAr} />
              </p>
              <p className="text-small text-quiet">
                <bdi>
                  {quantity} × {formatMoney(unitPrice)}
                </bdi>
              </p>
              {modifiers.map(({ name, nameAr, quantity, unitPrice }, place) => (
                // biome-ignore lint/suspicious/noArrayIndexKey: a name can repeat, and there is no state to keep
                <p key={place} className="text-small text-quiet wrap-anywhere">
                  + <ProductName name={name} nameAr={nameAr} />
                  {quantity > 1 && ` ×${quantity}`} {unitPrice > 0 && formatMoney(unitPrice)}
                </p>
              ))}
            </div>
            <p className="text-right font-medium">{formatMoney(lineTotal)}</p>
          </li>
        ))}
      </ul>
      <dl className="sticky top-0 grid grid-cols-[1fr_auto] gap-x-4 gap-y-1.5 rounded-medium bg-sunken p-4">
        <Amount label={common.subtotal} amount={sale.subtotal} />
        <Amount label={common.discount} amount={sale.discount} />
        <Amount label={invoices.vatIncluded} amount={sale.tax} />
        <Amount label={common.total} amount={sale.total} isTotal />
        {[...money, ...account].map(({ label, amount }) => (
          <Amount key={label.en} label={label} amount={amount ?? 0} />
        ))}
      </dl>
    </div>
  )
}

interface AmountProps {
  readonly label: Label
  readonly amount: number
  readonly isTotal?: boolean
}

/**
 * One row of the totals. The `div` keeps term and value together and spans both columns of the
 * `dl`, which is why it can carry the borders that set off the total.
 */
function Amount({ label, amount, isTotal }: AmountProps) {
  const t = useT()
  return (
    <div
      className={classes(
        'col-span-full grid grid-cols-subgrid',
        isTotal && 'my-1 border-y py-2 text-large font-semibold',
      )}
    >
      <dt className={isTotal ? undefined : 'text-quiet'}>{t(label)}</dt>
      <dd className="text-right">{formatMoney(amount)}</dd>
    </div>
  )
}
