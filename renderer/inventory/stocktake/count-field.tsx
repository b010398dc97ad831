import { type FocusEvent, type KeyboardEvent, useEffect, useLayoutEffect, useRef } from 'react'
import { useStore } from 'zustand'
import { Badge, type Tone } from '#renderer/ui/badge.tsx'
import { common } from '#renderer/ui/common-labels.ts'
import { Input } from '#renderer/ui/input.tsx'
import { type Label, useT } from '#renderer/ui/language.ts'
import { inventory } from '../inventory-labels.ts'
import { type Count, type CountLine, countText, newestLine, validCount } from './count-sheet.ts'
import { stockNow } from './stock-now.ts'
import { counting } from './stocktake-labels.ts'
import { countSheet } from './use-stocktakes.ts'

const useCount = (line: CountLine) => useStore(countSheet.store, counts => counts.get(line.id))

/** What the books expect changes until the line is counted. */
function useLineNow(loaded: CountLine): CountLine {
  const line = newestLine(loaded, useCount(loaded))
  const expectedQty = useStore(stockNow, stock => stock.get(line.productId))
  return line.countedQty !== null || expectedQty === undefined ? line : { ...line, expectedQty }
}

export const ExpectedQuantity = ({ line }: Pick<CountFieldProps, 'line'>) => useLineNow(line).expectedQty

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
  const now = useLineNow(line)
  const text = countText(now, count)
  const isTyped = count?.state === 'typed'
  const field = useRef<HTMLInputElement>(null)
  // what is proposed may change under the focus, and the first digit must still replace it
  // biome-ignore lint/correctness/useExhaustiveDependencies: a new text has lost the selection
  useLayoutEffect(() => {
    if (!isTyped && field.current === document.activeElement) field.current?.select()
  }, [isTyped, text])
  // a field that is scrolled away, or whose page closes, gets no blur
  useEffect(() => () => countSheet.saveIfTyped(line), [line])

  function leave({ currentTarget, relatedTarget }: FocusEvent) {
    // who turns to another window, or looks for another line, has not said that the proposed quantity is right
    const isInterrupted = document.activeElement === currentTarget || relatedTarget?.closest('search')
    if (isInterrupted || isLocked || text === '') countSheet.saveIfTyped(line)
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
  return (
    <Input
      ref={field}
      type="number"
      inputMode="numeric"
      autoComplete="off"
      aria-label={`${t(inventory.counted)}: ${line.productName}`}
      aria-invalid={count?.state === 'failed' || undefined}
      readOnly={isLocked}
      value={text}
      // typing the same digit again is a new count too, and makes no change event
      onInput={({ nativeEvent }) => {
        if (nativeEvent instanceof InputEvent) countSheet.type(now, text, nativeEvent.timeStamp)
      }}
      onChange={({ target, nativeEvent }) => {
        if (nativeEvent instanceof InputEvent) countSheet.type(now, target.value, nativeEvent.timeStamp)
        else countSheet.takeBack(now, target.value)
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
  const count = validCount(useCount(line))
  const [label, tone] = STATES[count?.state ?? (line.countedQty === null ? 'uncounted' : 'saved')]
  return <Badge tone={tone}>{t(label)}</Badge>
}
