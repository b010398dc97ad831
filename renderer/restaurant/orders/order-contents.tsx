import type { RestaurantOrderDetail } from '#contract/restaurant.ts'
import { ProductName } from '#renderer/catalog/product-name.tsx'
import { classes } from '#renderer/ui/classes.ts'
import { useT } from '#renderer/ui/language.ts'
import { orderLabels } from './order-labels.ts'
import type { shownNotes } from './order-view.ts'

type Lines = Pick<RestaurantOrderDetail, 'lines'>

/** What is still to be made comes first. */
export function OrderLines({ lines }: Lines) {
  const t = useT()
  const marked = (mark: Lines['lines'][number]['mark']) => lines.filter(line => line.mark === mark)
  const [added, made] = [marked('added'), marked('made')]
  return (
    <>
      <LineList lines={marked(undefined)} />
      {added.length > 0 && (
        <section className="rounded-small border-s-6 border-accent bg-accent-soft px-3 py-2">
          <h3 className="text-body font-medium text-accent-text">{t(orderLabels.addedLater)}</h3>
          <LineList lines={added} />
        </section>
      )}
      {made.length > 0 && (
        <section className="text-quiet">
          <h3 className="text-body font-medium">{t(orderLabels.madeBefore)}</h3>
          <LineList lines={made} />
        </section>
      )}
    </>
  )
}

const LineList = ({ lines }: Lines) => (
  <ul className="flex flex-col gap-2 empty:hidden">
    {lines.map(({ productName, productNameAr, quantity, modifiers }, place) => (
      // biome-ignore lint/suspicious/noArrayIndexKey: lines have no id, and no state to keep
      <li key={place} className="flex gap-2">
        <span className="shrink-0 font-semibold tabular-nums">{quantity}× </span>
        <div className="min-w-0">
          <p className="font-semibold">
            <ProductName name={productName} nameAr={productNameAr} />
          </p>
          {modifiers.map((modifier, place) => (
            // biome-ignore lint/suspicious/noArrayIndexKey: as for the lines
            <p key={place} className="text-[0.875em]/snug">
              + <ProductName name={modifier.name} nameAr={modifier.nameAr} />
              {modifier.quantity > 1 && ` ×${modifier.quantity}`}
            </p>
          ))}
        </div>
      </li>
    ))}
  </ul>
)

export function OrderNotes({ notes }: { readonly notes: ReturnType<typeof shownNotes> }) {
  const t = useT()
  return notes.map(({ kind, text }) => (
    <div
      key={kind}
      className={classes('rounded-small px-3 py-2', kind === 'customerNote' ? 'bg-warn-soft' : 'bg-sunken')}
    >
      <p className="text-body font-medium text-quiet">{t(orderLabels[kind])}</p>
      <p dir="auto" className="whitespace-pre-wrap [unicode-bidi:plaintext]">
        {text}
      </p>
    </div>
  ))
}
