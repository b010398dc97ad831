import type { ComponentType, ReactNode } from 'react'
import type { ExportTable } from '#contract/table-export.ts'
import type { NO_PAGE } from '#renderer/ui/pager.tsx'
import type { Books, Filter } from './books.ts'
import type { Translate } from './names.ts'

export interface ControlsProps {
  readonly books: Books
}

export interface ContentProps<Answer> {
  readonly answer: Answer
  /** The filter that the answer belongs to; the one of the books may be newer. */
  readonly asked: Filter
  readonly books: Books
}

interface ViewParts<Answer> {
  readonly ask: (filter: Filter) => Answer | Promise<Answer>
  /** The filters and buttons above the content, shown before there is an answer. */
  readonly Controls?: ComponentType<ControlsProps>
  readonly Content: ComponentType<ContentProps<Answer>>
  /** What the export writes. */
  readonly table: (
    answer: NonNullable<Answer>,
    asked: Filter,
    t: Translate,
  ) => ExportTable | Promise<ExportTable>
  /** For a list that comes in pages. */
  readonly paging?: (answer: Answer) => typeof NO_PAGE
}

/** A tab or a report: the page loads, shows and exports it without knowing what it is about. */
export interface View {
  readonly Controls?: ComponentType<ControlsProps>
  readonly load: (filter: Filter) => Promise<LoadedView>
}

export interface LoadedView {
  readonly show: (books: Books) => ReactNode
  /** Absent where there is nothing to export. */
  readonly table?: (t: Translate) => Promise<ExportTable>
  readonly paging?: typeof NO_PAGE
}

export const view = <Answer,>({ ask, Controls, Content, table, paging }: ViewParts<Answer>): View => ({
  Controls,
  async load(asked) {
    const answer = await ask(asked)
    return {
      show: books => <Content answer={answer} asked={asked} books={books} />,
      table: answer ? async t => table(answer, asked, t) : undefined,
      paging: paging?.(answer),
    }
  },
})
