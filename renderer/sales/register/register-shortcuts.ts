import type { WedgeTarget } from '../scanner/wedge-target.ts'

const FUNCTION_KEYS = {
  F2: 'focusBarcode',
  F4: 'pay',
  F7: 'payByCard',
  F8: 'clear',
  Escape: 'giveUp',
} as const
const LINE_KEYS = {
  '+': 'increase',
  '=': 'increase',
  '-': 'decrease',
  Delete: 'removeLine',
  ArrowUp: 'selectPrevious',
  ArrowDown: 'selectNext',
} as const

export type Shortcut =
  (typeof FUNCTION_KEYS)[keyof typeof FUNCTION_KEYS] | (typeof LINE_KEYS)[keyof typeof LINE_KEYS]

type Stroke = Pick<KeyboardEvent, 'key' | 'code' | 'repeat' | 'ctrlKey' | 'altKey' | 'metaKey'>

/** What a key does on the register; undefined when it belongs to the field or the browser. */
export function shortcutOf(stroke: Stroke, target: WedgeTarget): Shortcut | undefined {
  const { key, code } = stroke
  if (stroke.ctrlKey || stroke.altKey || stroke.metaKey) return undefined
  // a held F8 must not count as the second press
  if (isKeyOf(FUNCTION_KEYS, key)) return stroke.repeat ? undefined : FUNCTION_KEYS[key]
  if (!isKeyOf(LINE_KEYS, key)) return undefined
  if (target.kind === 'plain') return LINE_KEYS[key]
  if (target.kind !== 'barcode-field') return undefined
  if (key.startsWith('Arrow')) return LINE_KEYS[key]
  const { value, selectionStart, selectionEnd } = target.field
  // "+" would replace a refused code, which is selected, and spoil the next one
  const isSelected = key !== 'Delete' && selectionStart === 0 && selectionEnd === value.length
  // a code may begin with "-", so only the keypad's minus acts here
  const isTyping = (value !== '' && !isSelected) || (key === '-' && code !== 'NumpadSubtract')
  return isTyping ? undefined : LINE_KEYS[key]
}

const isKeyOf = <Table extends object>(table: Table, key: PropertyKey): key is keyof Table =>
  Object.hasOwn(table, key)
