/*
 * Renders what an order card says about the food and about the notes. OrderLines sorts lines by
 * their mark: the unmarked ones come first without a heading, then one titled section per mark in
 * the order of MARKED, each drawn by LineList. OrderNotes draws the notes that shownNotes has
 * already filtered and trimmed, so nothing here checks for empty text.
 */
import type { RestaurantOrderDetail } from '#contract/restaurant.ts'
import { ProductName } from '#renderer/catalog/product-name.tsx'
import { classes } from '#renderer/ui/classes.ts'
import { type Label, useT } from '#renderer/ui/language.ts'
import { orderLabels } from './order-labels.ts'
import type { shownNotes } from './order-view.ts'

type Lines = Pick<RestaurantOrderDetail, 'lines'>

/**
 * Taken from the contract's line type, so a mark renamed there fails to compile in MARKED.
 */
type Mark = NonNullable<Lines['lines'][number]['mark']>

/**
 * Styles by position: the first child of the section (its heading) turns red and the last (the
 * list) is struck through. Another element placed after the list would take over the
 * strike-through.
 */
const NOT_TO_MAKE =
  'rounded-small border-s-6 border-bad bg-bad-soft px-3 py-2 *:first:text-bad *:last:line-through'

/** What is still to be made comes first. */
const MARKED: readonly { readonly mark: Mark; readonly title: Label; readonly look: string }[] = [
  {
    mark: 'added',
    title: orderLabels.addedLater,
    look: 'rounded-small border-s-6 border-accent bg-accent-soft px-3 py-2 *:first:text-accent-text',
  },
  { mark: 'removed', title: orderLabels.removedAtRegister, look: NOT_TO_MAKE },
  { mark: 'cancelled', title: orderLabels.cancelledByCustomer, look: NOT_TO_MAKE },
  { mark: 'made', title: orderLabels.madeBefore, look: 'text-quiet' },
]

export function OrderLines({ lines }: Lines) {
  const t = useT()
  // Called without an argument it picks the lines whose mark is undefined, which includes those
  // that shownLines has cleared in a completed order. Marks of made, undefined and added thus show
  // as plain, added, made.
  const marked = (mark?: Mark) => lines.filter(line => line.mark === mark)
  return (
    <>
      <LineList lines={marked()} />
      {MARKED.filter(({ mark }) => marked(mark).length > 0).map(({ mark, title, look }) => (
        <section key={mark} className={look}>
          <h3 className="text-body font-medium">{t(title)}</h3>
          <LineList lines={marked(mark)} />
        </section>
      ))}
    </>
  )
}

/**
 * The list hides itself when it has no items, as when every line of the order is marked, so it
 * takes no room above the sections.
 */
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
  // The kind serves both as React key and as the name of the title in orderLabels. That works
  // because shownNotes yields a kind at most once. Line breaks typed in a note are kept by the
  // pre-wrap style.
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
