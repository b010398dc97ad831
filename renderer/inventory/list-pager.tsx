/*
 * Puts a page number and a total under a list and passes page changes on.
 */
import { common } from '#renderer/ui/common-labels.ts'
import { useT } from '#renderer/ui/language.ts'
import { NO_PAGE, Pager } from '#renderer/ui/pager.tsx'
import type { Requested } from '#renderer/ui/use-request.ts'

interface ListPagerProps {
  readonly list: Requested<typeof NO_PAGE>
  readonly page: number
  readonly onPageChange: (page: number) => void
}

export function ListPager({ list, ...paging }: ListPagerProps) {
  const t = useT()
  // Until the first answer, the empty page stands in. This `page` is the one last loaded; the
  // requested one travels in `paging`.
  const { page, total, pageSize } = list.value ?? NO_PAGE
  const text = `${t(common.page)} ${page} · ${t(common.total)} ${total}`
  return <Pager text={text} total={total} pageSize={pageSize} isBusy={list.isBusy} {...paging} />
}
