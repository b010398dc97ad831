/*
 * Draws the search field and button above a list of documents to return from; the text and the
 * search itself belong to the list that is passed in.
 */
import { Search } from 'lucide-react'
import { Button } from '#renderer/ui/button.tsx'
import { common } from '#renderer/ui/common-labels.ts'
import { useT } from '#renderer/ui/language.ts'
import { SearchField } from '#renderer/ui/search-field.tsx'
import type { Returnable } from './use-returnable.ts'

interface ReturnableSearchProps {
  readonly label: string
  /**
   * Leaving out the request makes the list's row type irrelevant, so sales and purchases both fit.
   */
  readonly list: Omit<Returnable<unknown>, 'request'>
  readonly onSearch: () => void
}

/** A form, so that Enter searches too, a scanner's among them. */
export function ReturnableSearch({ label, list, onSearch }: ReturnableSearchProps) {
  const t = useT()
  return (
    <form
      className="flex grow gap-2.5"
      onSubmit={event => {
        // Without this the browser would submit the form itself and load the page anew.
        event.preventDefault()
        // The caller's step comes first, before the list starts to search.
        onSearch()
        list.search()
      }}
    >
      <SearchField label={label} value={list.text} onValueChange={list.setText} />
      <Button type="submit">
        <Search />
        {t(common.search)}
      </Button>
    </form>
  )
}
