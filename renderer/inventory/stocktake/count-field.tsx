import { type FocusEvent, type KeyboardEvent, useEffect } from 'react'
import { useStore } from 'zustand'
import { Badge, type Tone } from '#renderer/ui/badge.tsx'
import { common } from '#renderer/ui/common-labels.ts'
import { Input } from '#renderer/ui/input.tsx'
import { type Label, useT } from '#renderer/ui/language.ts'
import { inventory } from '../inventory-labels.ts'
import { type Count, type CountLine, countText } from './count-sheet.ts'
import { counting } from './stocktake-labels.ts'
import { countSheet } from './use-stocktakes.ts'

const useCount = (line: CountLine) => useStore(countSheet.store, counts => counts.get(line.id))

interface CountFieldProps {
  readonly line: CountLine
  readonly isLocked: boolean
  /** Puts the focus into the field of the next or the previous line; false when there is none. */
  readonly onStep: (from: CountLine, step: 1 | -1) => boolean
}

/** Leaving the field saves its count. Enter and Tab go on to the next line. */
export function CountField({ line, isLocked, onStep }: CountFieldProps) {
  const t = useT()
  const count = useCount(line)
  // a field that is scrolled away, or whose page closes, gets no blur
  useEffect(() => () => countSheet.saveIfTyped(line), [line])

  function leave({ currentTarget, relatedTarget }: FocusEvent) {
    // who turns to another window, or looks for another line, has not said that the proposed quantity is right
    const isInterrupted = document.activeElement === currentTarget || relatedTarget?.closest('search')
    if (isInterrupted || isLocked) countSheet.saveIfTyped(line)
    else countSheet.confirm(line)
  }
  function step(event: KeyboardEvent<HTMLInputElement>) {
    const { key, shiftKey, currentTarget } = event
    if (isLocked || (key !== 'Enter' && key !== 'Tab')) return
    countSheet.confirm(line)
    // the browser's own Tab knows only the rows that are drawn
    if (onStep(line, shiftKey ? -1 : 1)) event.preventDefault()
    else currentTarget.select()
  }
  const text = countText(line, count)
  return (
    <Input
      type="number"
      inputMode="numeric"
      autoComplete="off"
      aria-label={`${t(inventory.counted)}: ${line.productName}`}
      aria-invalid={count?.state === 'failed' || undefined}
      readOnly={isLocked}
      value={text}
      // typing the same digit again is a new count too, and makes no change event
      onInput={({ nativeEvent }) => {
        if (nativeEvent instanceof InputEvent) countSheet.type(line, text, nativeEvent.timeStamp)
      }}
      onChange={({ target, nativeEvent }) => {
        if (nativeEvent instanceof InputEvent) countSheet.type(line, target.value, nativeEvent.timeStamp)
        else countSheet.takeBack(line, target.value)
      }}
      onFocus={event => event.target.select()}
      onBlur={leave}
      onKeyDown={step}
    />
  )
}

const STATES: Readonly<Record<Count['state'] | 'uncounted', readonly [Label, Tone]>> = {
  uncounted: [counting.notCounted, 'neutral'],
  typed: [counting.notSavedYet, 'warn'],
  saving: [common.saving, 'warn'],
  saved: [counting.saved, 'good'],
  failed: [counting.notSaved, 'bad'],
}

export function CountState({ line }: Pick<CountFieldProps, 'line'>) {
  const t = useT()
  const [label, tone] = STATES[useCount(line)?.state ?? (line.countedQty === null ? 'uncounted' : 'saved')]
  return <Badge tone={tone}>{t(label)}</Badge>
}
