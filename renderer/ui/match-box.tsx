import { type KeyboardEvent, type ReactNode, useEffect, useState } from 'react'
import { Input, type InputProps } from './input.tsx'

interface MatchBoxProps<Match> extends InputProps {
  readonly id: string
  readonly icon: ReactNode
  /** The list under the field; undefined while it is closed. */
  readonly matches: readonly Match[] | undefined
  /** The one that is highlighted until the user moves on; -1 for none. */
  readonly firstHighlighted?: number
  readonly noMatch: string
  readonly row: (match: Match) => ReactNode
  readonly onOpenChange: (open: boolean) => void
  readonly onPick: (match: Match) => void
  /** Enter, with the highlighted match when the list shows one. */
  readonly onEnter: (highlighted: Match | undefined) => void
}

/** A text field with a list of matches, walked with the arrow keys while the focus stays in the field. */
export function MatchBox<Match extends { readonly id: string }>(props: MatchBoxProps<Match>) {
  const {
    id,
    icon,
    matches,
    firstHighlighted = 0,
    noMatch,
    row,
    onOpenChange,
    onPick,
    onEnter,
    ...input
  } = props
  const [mark, setMark] = useState({ matches, index: firstHighlighted })
  const active = mark.matches === matches ? mark.index : firstHighlighted
  const highlighted = matches?.[active]
  const listId = `${id}-results`
  const activeId = highlighted && `${listId}-${highlighted.id}`
  const highlight = (index: number) => {
    if (matches?.[index] && index !== active) setMark({ matches, index })
  }
  useEffect(() => {
    if (activeId) document.getElementById(activeId)?.scrollIntoView({ block: 'nearest' })
  }, [activeId])

  function onKey(event: KeyboardEvent) {
    if (event.key === 'Enter') onEnter(highlighted)
    else if (event.key === 'ArrowDown' && !matches) onOpenChange(true)
    else if (event.key === 'ArrowDown') highlight(active + 1)
    else if (event.key === 'ArrowUp') highlight(active - 1)
    else if (event.key === 'Escape' && matches) onOpenChange(false)
    else return
    event.preventDefault()
    event.stopPropagation()
  }
  return (
    <div className="relative">
      <span className="pointer-events-none absolute inset-s-3 top-3 text-quiet [&_svg]:size-4">{icon}</span>
      <Input
        {...input}
        id={id}
        role="combobox"
        autoComplete="off"
        spellCheck={false}
        aria-autocomplete="list"
        aria-expanded={matches !== undefined}
        aria-controls={listId}
        aria-activedescendant={activeId}
        className="h-10! ps-9"
        onKeyDown={onKey}
      />
      {matches && (
        <div
          id={listId}
          role="listbox"
          tabIndex={-1}
          className="absolute inset-s-0 top-full z-30 mt-1.5 max-h-[calc(100dvh-20rem)] w-full min-w-84 overflow-y-auto rounded-medium border bg-raised p-1 shadow-high"
          onMouseDown={event => event.preventDefault()} // the field keeps the focus, so the list stays open
        >
          {matches.length === 0 && <p className="px-2.5 py-2 text-quiet">{noMatch}</p>}
          {matches.map((match, index) => (
            // biome-ignore lint/a11y/useKeyWithClickEvents: the field takes the keys
            <div
              key={match.id}
              id={`${listId}-${match.id}`}
              role="option"
              tabIndex={-1}
              aria-selected={index === active}
              className="flex cursor-pointer items-center gap-3 rounded-small px-2.5 py-1.5 aria-selected:bg-accent-soft"
              onMouseMove={() => highlight(index)}
              onClick={() => onPick(match)}
            >
              {row(match)}
            </div>
          ))}
        </div>
      )}
    </div>
  )
}
