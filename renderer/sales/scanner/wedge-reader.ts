import { isAlnum, resolveBarcodeChar } from './barcode-char.ts'
import type { RejectReason } from './scanned-code.ts'
import { BarcodeWedgeBuffer, WEDGE_DEFAULTS, type WedgeSettings } from './wedge-buffer.ts'
import {
  awaitsCode,
  classifyWedgeTarget,
  codeKeeperOf,
  insertAtCaret,
  snapshotOf,
  type WedgeTarget,
} from './wedge-target.ts'

export interface WedgeOptions extends Partial<WedgeSettings> {
  /** The field that keeps a scan. Every other field gets its text back. */
  readonly barcodeFieldId?: string
  /** Searches get each scan, with its Enter. */
  readonly leavesSearches?: boolean
  /** Leaves the keys in open dialogs to the reader before this one. */
  readonly leavesDialogs?: boolean
  /** Called as keys begin that may be a scan, with what resolves once they are over. */
  readonly onKeys?: (over: Promise<void>) => void
  readonly onScan: (code: string) => void
  readonly onReject?: (reason: RejectReason, code: string) => void
}

interface Burst {
  readonly element: EventTarget | null
  readonly target: WedgeTarget
  /** Mends the field's text once the burst was a scan. */
  readonly settleField?: (code: string) => void
}

const WEDGE_MODIFIER_KEYS = new Set(['Shift', 'CapsLock', 'AltGraph', 'Control', 'Alt', 'Meta'])
/** How long after a burst that ended in silence its Enter or Tab may still arrive. */
const LATE_SUFFIX_MS = 500
/** The readers of each page, in the order in which they were attached. */
const attached = new WeakMap<Window, Pick<WedgeOptions, 'leavesDialogs'>[]>()

/**
 * A scanner is a keyboard that types fast, into whatever has the focus. This tells its bursts from a person's
 * typing and reports their codes, until the returned function is called. Of several readers on a page, only the
 * latest that takes the place of the focus reads.
 */
export function attachBarcodeWedge(page: Window, options: WedgeOptions): () => void {
  const { barcodeFieldId, leavesSearches, leavesDialogs, onKeys, onScan, onReject, ...chosen } = options
  const settings = { ...WEDGE_DEFAULTS, ...chosen }
  const buffer = new BarcodeWedgeBuffer(settings)
  let burst: Burst | undefined
  let endKeys: (() => void) | undefined
  let idleTimer: ReturnType<typeof setTimeout> | undefined
  let suffixDueUntil = 0
  const readers = attached.get(page) ?? []
  attached.set(page, readers)
  const reader = { leavesDialogs }

  function onKey(event: KeyboardEvent) {
    if (readers.findLast(({ leavesDialogs }) => !leavesDialogs || !isInDialog(event.target)) !== reader)
      return drop()
    const { key, ctrlKey, altKey, metaKey, isComposing } = event
    if (ctrlKey || altKey || metaKey || isComposing || WEDGE_MODIFIER_KEYS.has(key)) return
    const target = classifyWedgeTarget(event.target, barcodeFieldId, leavesSearches)
    if (target.kind === 'untouched') return drop()
    if (key === 'Enter' || key === 'Tab') return onSuffix(event)
    const character = resolveBarcodeChar(event)
    if (character === undefined) return drop()
    if (!event.repeat) onCharacter(event, target, character)
  }

  function onCharacter(event: KeyboardEvent, target: WedgeTarget, character: string) {
    // when the key was struck, not when it is handled: after a stall, a person's keys arrive all at once
    const at = event.timeStamp
    if (burst?.element !== event.target || buffer.startsNewBurst(at)) drop()
    suffixDueUntil = 0
    if (target.kind === 'plain' && !takeFromPage(event, character)) return
    if (target.kind === 'barcode-field' && character !== event.key) {
      event.preventDefault()
      insertAtCaret(target.field, character)
    }
    if (!burst) {
      burst = burstIn(event.target, target)
      onKeys?.(new Promise(resolve => (endKeys = resolve)))
    }
    buffer.push(character, at)
    clearTimeout(idleTimer)
    idleTimer = setTimeout(onSilence, settings.idleEndMs)
  }

  /** Outside a field, keeps a code's keys from acting as shortcuts. False for a key that is no part of one. */
  function takeFromPage(event: KeyboardEvent, character: string): boolean {
    const isHyphen = character === '-'
    const isInCode = isAlnum(character) || buffer.alnumCount >= (isHyphen ? 1 : 2)
    if (isInCode && burst) swallow(event)
    else if (isInCode) event.preventDefault()
    return isInCode || isHyphen
  }

  function onSuffix(event: KeyboardEvent) {
    if (!burst) {
      if (event.timeStamp < suffixDueUntil) swallow(event)
      suffixDueUntil = 0
      return
    }
    const { kind } = burst.target
    // nobody types outside a field, so there is no speed test there
    const isScan =
      kind === 'plain'
        ? buffer.length >= settings.minLength && buffer.alnumCount > 0
        : buffer.looksLikeBurst(undefined, event.timeStamp)
    if (!isScan) return drop()
    if (kind === 'code-field') {
      if (event.key === 'Enter') event.preventDefault() // or it would send the form
      return report(burst)
    }
    swallow(event)
    report(burst)
  }

  function onSilence() {
    const isScan = buffer.looksLikeBurst(settings.minLengthWithoutSuffix) && buffer.alnumCount > 0
    if (!burst || !isScan) return drop()
    suffixDueUntil = performance.now() + LATE_SUFFIX_MS
    report(burst)
  }

  function report({ target, settleField }: Burst) {
    const outcome = buffer.complete()
    drop()
    settleField?.(outcome.value)
    if (target.kind === 'code-field') return
    if (target.kind === 'barcode-field') {
      const text = target.field.value.trim()
      if (text) onScan(text)
    } else if (outcome.kind === 'scan') onScan(outcome.value)
    else if (outcome.kind === 'reject') onReject?.(outcome.reason, outcome.value)
  }

  function drop() {
    clearTimeout(idleTimer)
    buffer.reset()
    burst = undefined
    endKeys?.()
  }

  // capture phase: the reader must see each key before any field or shortcut does
  page.addEventListener('keydown', onKey, { capture: true })
  readers.push(reader)
  return () => {
    readers.splice(readers.indexOf(reader), 1)
    page.removeEventListener('keydown', onKey, { capture: true })
    drop()
  }
}

/** A field for a code that holds what somebody has typed is like any other field: a scan behind that would spoil it. */
function burstIn(element: EventTarget | null, target: WedgeTarget): Burst {
  if (target.kind === 'barcode-field') return { element, target }
  if (target.kind === 'code-field' && awaitsCode(target.field))
    return { element, target, settleField: codeKeeperOf(target.field) }
  const settleField = target.field && snapshotOf(target.field)
  return {
    element,
    target: target.kind === 'code-field' ? { ...target, kind: 'other-field' } : target,
    settleField,
  }
}

const isInDialog = (target: EventTarget | null): boolean =>
  target instanceof HTMLElement && target.closest('[role=dialog], [role=alertdialog]') !== null

function swallow(event: KeyboardEvent) {
  event.preventDefault()
  event.stopImmediatePropagation()
}
