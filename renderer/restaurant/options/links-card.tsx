/*
 * Lets the user search the active products, pick one and edit which option groups it offers.
 * `find` fills `found`, `choose` reads the picked item's links and sets `chosen`, and `ItemLinks`
 * takes those links as its starting ticks. Both calls share one `useAction`, so their errors
 * appear in the same alert. A new search replaces the results but leaves the chosen item open.
 */
import { type SubmitEvent, useState } from 'react'
import { ipcClient } from '#bridge/ipc-client.ts'
import { formatMoney } from '#common/format-money.ts'
import { resolveProductDisplayName } from '#common/product-display-name.ts'
import type { ModifierGroupSummary } from '#contract/modifiers.ts'
import type { SafeProductSummary } from '#contract/products.ts'
import { Alert } from '#renderer/ui/alert.tsx'
import { Button } from '#renderer/ui/button.tsx'
import { common } from '#renderer/ui/common-labels.ts'
import { useDirection, useT } from '#renderer/ui/language.ts'
import { Card } from '#renderer/ui/page.tsx'
import { SearchField } from '#renderer/ui/search-field.tsx'
import { useAction } from '#renderer/ui/use-action.ts'
import { ItemLinks } from './item-links.tsx'
import { menuOptions } from './option-labels.ts'
import { PickButton } from './pick-button.tsx'

interface LinksCardProps {
  readonly groups: readonly ModifierGroupSummary[]
  readonly mayManage: boolean
  readonly onSaved: () => void
}

interface ChosenItem {
  readonly item: SafeProductSummary
  readonly groupIds: readonly string[]
}

/**
 * The page size of the search. The card has no paging, so an item beyond the first ten is reached
 * by typing a narrower text.
 */
const MAX_FOUND = 10

/** Finds a menu item and shows which groups it offers. */
export function LinksCard({ groups, mayManage, onSaved }: LinksCardProps) {
  const t = useT()
  const direction = useDirection()
  const [text, setText] = useState('')
  // Undefined before the first search and after a search for blank text, which hides the result
  // area. An empty array means that nothing matched and shows the message for that.
  const [found, setFound] = useState<readonly SafeProductSummary[]>()
  // set together with its links, so that one item's ticks can never be saved for another
  const [chosen, setChosen] = useState<ChosenItem>()
  // Lets a search or a pick start while an earlier one is still loading; the buttons here are not
  // disabled in the meantime.
  const { error, run } = useAction({ mayOverlap: true })

  function find(event: SubmitEvent) {
    event.preventDefault()
    const search = text.trim()
    const query = { search, status: 'active', pageSize: MAX_FOUND } as const
    // Blank text sends no request and clears the results instead.
    void run(async () => setFound(search ? (await ipcClient.products.list(query)).items : undefined))
  }

  const choose = (item: SafeProductSummary) =>
    run(async () => {
      // The links are read at the moment of the pick, and `chosen` changes only once they have
      // arrived. If the read fails, the item chosen before stays open with its own ticks.
      const links = await ipcClient.modifiers.getProductModifiers(item.id)
      setChosen({ item, groupIds: links.map(link => link.groupId) })
    })

  return (
    <Card className="flex min-w-0 flex-col gap-4 p-5">
      <h2 className="flex min-h-11 items-center text-large font-semibold">{t(menuOptions.linksTitle)}</h2>
      <form className="flex gap-2" onSubmit={find}>
        <SearchField label={t(menuOptions.searchItem)} value={text} onValueChange={setText} />
        <Button type="submit">{t(common.search)}</Button>
      </form>
      {error && <Alert>{error.message}</Alert>}
      {found && (
        <div className="flex flex-col gap-2">
          {found.map(item => (
            <PickButton key={item.id} isPicked={item.id === chosen?.item.id} onClick={() => choose(item)}>
              <bdi>{resolveProductDisplayName(item, direction)}</bdi>
              <span className="shrink-0 tabular-nums">{formatMoney(item.sellingPrice)}</span>
            </PickButton>
          ))}
          {found.length === 0 && <p className="text-quiet">{t(menuOptions.noItems)}</p>}
        </div>
      )}
      {chosen && (
        <ItemLinks
          key={chosen.item.id}
          item={chosen.item}
          linkedIds={chosen.groupIds}
          groups={groups}
          mayManage={mayManage}
          onSaved={onSaved}
        />
      )}
    </Card>
  )
}
