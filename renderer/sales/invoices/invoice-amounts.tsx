import { formatMoney } from '#common/format-money.ts'
import type { SafeSaleSummary } from '#contract/sale-record.ts'
import { classes } from '#renderer/ui/classes.ts'
import { common } from '#renderer/ui/common-labels.ts'
import { type Label, useT } from '#renderer/ui/language.ts'
import { invoices } from './invoice-labels.ts'

/** The lines of a document beside its totals. */
export function InvoiceAmounts({ sale }: { readonly sale: SafeSaleSummary }) {
  // `amountPaid` also counts the tender "credit", which nobody has paid yet
  const onAccount = sale.payments.reduce(
    (sum, { method, amount }) => sum + (method === 'credit' ? amount : 0),
    0,
  )
  return (
    <div className="grid items-start gap-4 tabular-nums md:grid-cols-[1fr_15rem]">
      <ul className="min-w-0 divide-y rounded-medium border">
        {sale.lines.map(({ id, productName, quantity, unitPrice, lineTotal }) => (
          <li key={id} className="flex items-center justify-between gap-4 px-4 py-2">
            <div className="min-w-0">
              <p className="wrap-anywhere">
                <bdi>{productName}</bdi>
              </p>
              <p className="text-small text-quiet">
                <bdi>
                  {quantity} × {formatMoney(unitPrice)}
                </bdi>
              </p>
            </div>
            <p className="font-medium">{formatMoney(lineTotal)}</p>
          </li>
        ))}
      </ul>
      <dl className="sticky top-0 flex flex-col gap-1.5 rounded-medium bg-sunken p-4">
        <Amount label={common.subtotal} amount={sale.subtotal} />
        <Amount label={common.discount} amount={sale.discount} />
        <Amount label={invoices.vatIncluded} amount={sale.tax} />
        <Amount label={common.total} amount={sale.total} isTotal />
        <Amount label={invoices.paid} amount={Math.max(0, sale.amountPaid - onAccount)} />
        {onAccount > 0 && <Amount label={invoices.onAccount} amount={onAccount} />}
        <Amount label={invoices.change} amount={sale.change} />
      </dl>
    </div>
  )
}

interface AmountProps {
  readonly label: Label
  readonly amount: number
  readonly isTotal?: boolean
}

function Amount({ label, amount, isTotal }: AmountProps) {
  const t = useT()
  return (
    <div
      className={classes(
        'flex justify-between gap-4',
        isTotal && 'my-1 border-y py-2 text-large font-semibold',
      )}
    >
      <dt className={isTotal ? undefined : 'text-quiet'}>{t(label)}</dt>
      <dd>{formatMoney(amount)}</dd>
    </div>
  )
}
