/*
 * Shows a caption with buttons for the previous and next page of a list. The parent owns the page
 * number; the pager only asks for another one through `onPageChange`, also when the current page
 * lies past the end.
 */
import { ChevronLeft, ChevronRight } from 'lucide-react'
import { useEffect } from 'react'
import { Button } from './button.tsx'
import { common } from './common-labels.ts'
import { useT } from './language.ts'

interface PagerProps {
  /** The caption with the current position in the list. */
  readonly text: string
  readonly page: number
  readonly total: number
  readonly pageSize: number
  readonly isBusy: boolean
  readonly onPageChange: (page: number) => void
}

/** Placeholder paging values until the first response. */
export const NO_PAGE = { total: 0, page: 1, pageSize: 1 }

export function Pager({ text, page, total, pageSize, isBusy, onPageChange }: PagerProps) {
  const t = useT()
  // 101 rows at 50 a page give 3 pages, and an empty list still has page 1. A `pageSize` of 0 with
  // no rows would give NaN, so it has to be at least 1.
  const lastPage = Math.max(1, Math.ceil(total / pageSize))
  // the list may have shrunk, leaving the current page past its end
  const isPastEnd = !isBusy && page > lastPage
  // Without a dependency list this runs after every render, so the request repeats until the
  // parent passes a page in range or turns busy.
  useEffect(() => {
    if (isPastEnd) onPageChange(lastPage)
  })
  return (
    <div className="relative -mt-px flex items-center justify-between gap-4 border-t px-4 py-2.5">
      <p className="text-small text-quiet tabular-nums">{text}</p>
      <div className="flex gap-2">
        <Button size="small" disabled={isBusy || page <= 1} onClick={() => onPageChange(page - 1)}>
          <ChevronLeft className="rtl:-scale-x-100" />
          {t(common.previous)}
        </Button>
        <Button size="small" disabled={isBusy || page >= lastPage} onClick={() => onPageChange(page + 1)}>
          {t(common.next)}
          <ChevronRight className="rtl:-scale-x-100" />
        </Button>
      </div>
    </div>
  )
}
