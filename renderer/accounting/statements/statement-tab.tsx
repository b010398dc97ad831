/*
 * Builds a view from a request and a function that turns its answer into a Statement. The page and
 * the export both go through that one function, so they show the same figures.
 */
import type { ComponentType } from 'react'
import { useT } from '#renderer/ui/language.ts'
import type { Filter } from '../books.ts'
import type { Translate } from '../names.ts'
import { PeriodFilter } from '../period-filter.tsx'
import { type ContentProps, type ControlsProps, type View, view } from '../view.tsx'
import { exportOf, type Statement } from './statement.ts'
import { StatementView } from './statement-view.tsx'

/** A tab or report that shows one statement. */
export function statementTab<Answer>(
  ask: (filter: Filter) => Promise<Answer>,
  statementOf: (answer: Answer, asked: Filter, t: Translate) => Statement,
  Controls: ComponentType<ControlsProps> = PeriodFilter,
): View {
  function Content({ answer, asked }: ContentProps<Answer>) {
    const t = useT()
    return <StatementView statement={statementOf(answer, asked, t)} />
  }
  return view<Answer>({
    ask,
    Controls,
    Content,
    // The statement is built again at export, with the translator given then, and flattened to
    // plain sections.
    table: (answer, asked, t) => exportOf(statementOf(answer, asked, t)),
  })
}
