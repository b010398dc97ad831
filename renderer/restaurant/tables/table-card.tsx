/*
 * Draws one table as a list item, so it has to stand inside a list. It keeps no state of its own:
 * the occupied flag of the summary alone decides the colours of border, icon and badge, and the
 * wording of the badge.
 */
import { Armchair } from 'lucide-react'
import type { RestaurantTableSummary } from '#contract/restaurant.ts'
import { Badge } from '#renderer/ui/badge.tsx'
import { classes } from '#renderer/ui/classes.ts'
import { useT } from '#renderer/ui/language.ts'
import { tableLabels } from './table-labels.ts'

export function TableCard({ table }: { readonly table: RestaurantTableSummary }) {
  const t = useT()
  // A missing or empty name or area leaves out its paragraph. The block around them still grows,
  // which keeps the badges of a row of cards level at the bottom.
  const { code, name, areaName, occupied } = table
  return (
    <li
      className={classes(
        'flex flex-col items-center rounded-medium border p-4 text-center wrap-anywhere',
        occupied ? 'border-warn bg-warn-soft' : 'bg-raised',
      )}
    >
      <Armchair className={classes('size-7', occupied ? 'text-warn' : 'text-quiet')} aria-hidden />
      <h2 dir="auto" className="mt-1 text-figure font-semibold">
        {code}
      </h2>
      <div className="mb-3 grow">
        {name && <p dir="auto">{name}</p>}
        {areaName && (
          <p dir="auto" className="text-quiet">
            {areaName}
          </p>
        )}
      </div>
      <Badge
        tone={occupied ? 'warn' : 'good'}
        className={classes('h-7 text-body!', occupied && 'bg-raised!')}
      >
        {t(occupied ? tableLabels.occupied : tableLabels.available)}
      </Badge>
    </li>
  )
}
