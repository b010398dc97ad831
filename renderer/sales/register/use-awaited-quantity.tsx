import { type KeyboardEvent, type ReactNode, useState } from 'react'
import { flushSync } from 'react-dom'
import { common } from '#renderer/ui/common-labels.ts'
import { parseDecimalInput, sanitizeDecimalInput } from '#renderer/ui/decimal-text.ts'
import { Input } from '#renderer/ui/input.tsx'
import { useT } from '#renderer/ui/language.ts'
import { pause } from '#renderer/ui/pause.ts'
import { keepNotice } from '../cart/notices.ts'
import type { LookUps } from '../cart/use-look-ups.ts'
import { WEDGE_DEFAULTS } from '../scanner/wedge-buffer.ts'
import { focusBarcode, focusField, QUANTITY_FIELD_ID } from './register-fields.ts'
import { register } from './register-labels.ts'
import { changeSelectedQuantity, selectedLine } from './selected-line.ts'

/** Takes the quantity that is typed while its goods are looked up, and hands it to their line. */
export function useAwaitedQuantity({ isLatestOpen, onLatest }: LookUps) {
  const [field, setField] = useState<ReactNode>()

  function awaitQuantity(): void {
    let text = ''
    let typedAt = 0
    let isOpen = true
    const onType = (typed: string) => {
      text = typed
      typedAt = performance.now()
    }
    const onLeave = () => {
      isOpen = false
      setField(undefined)
    }
    // at once, so that the very next key finds it
    flushSync(() => setField(<AwaitedQuantity onType={onType} onLeave={onLeave} />))

    async function handOver() {
      // leaving it in the middle of the next scan would cut the code in two
      while (isOpen && performance.now() < typedAt + WEDGE_DEFAULTS.idleEndMs)
        await pause(WEDGE_DEFAULTS.idleEndMs)
      if (!isOpen) return enterQuantity(text)
      focusField(QUANTITY_FIELD_ID)
      if (isOpen)
        focusBarcode() // the line is gone
      else if (text) document.execCommand('insertText', false, text)
    }
    // refused goods leave it open: typed into the barcode field, the number would spoil the next scan
    onLatest(handOver)
  }
  function onTab(event: KeyboardEvent): void {
    if (!isLatestOpen()) return // the browser goes to the selected line
    event.preventDefault()
    awaitQuantity()
  }
  return { field, onTab }
}

/** As if it had been typed into the line's own field. */
function enterQuantity(text: string): void {
  const quantity = parseDecimalInput(text)
  if (quantity === 0) return
  const refusal = Number.isInteger(quantity) ? changeSelectedQuantity(() => quantity) : register.wholeQuantity
  if (refusal) keepNotice(refusal, selectedLine()?.name)
}

interface AwaitedQuantityProps {
  readonly onType: (text: string) => void
  readonly onLeave: () => void
}

function AwaitedQuantity({ onType, onLeave }: AwaitedQuantityProps) {
  const t = useT()
  return (
    <Input
      autoFocus
      inputMode="numeric"
      dir="ltr"
      autoComplete="off"
      maxLength={20}
      aria-label={t(common.qty)}
      placeholder={t(common.qty)}
      className="text-center font-semibold tabular-nums"
      clean={text => sanitizeDecimalInput(text, Number.POSITIVE_INFINITY)}
      onChange={event => onType(event.target.value)}
      onBlur={onLeave}
      onKeyDown={event => {
        if (event.key !== 'Enter' && event.key !== 'Tab') return
        event.preventDefault()
        focusBarcode()
      }}
    />
  )
}
