/*
 * Runs shortcutOf over a table of keystrokes, each paired with a named place for the focus and the
 * expected action. The same key appears with several targets, because its meaning depends on what
 * the field holds and what is selected.
 */
import { expect, test } from 'vitest'
import type { WedgeTarget } from '../scanner/wedge-target.ts'
import { shortcutOf } from './register-shortcuts.ts'

// no other properties are read
const fieldWith = (value: string, selectionStart = value.length) =>
  ({ value, selectionStart, selectionEnd: value.length }) as HTMLInputElement
/**
 * "AB" has its caret at the end, from 2 to 2, so it counts as being typed. "404" is selected from
 * 0 to 3, as a refused code is.
 */
const TARGETS = {
  'a button': { kind: 'plain' },
  'the empty barcode field': { kind: 'barcode-field', field: fieldWith('') },
  'a half-typed code': { kind: 'barcode-field', field: fieldWith('AB') },
  'a refused code': { kind: 'barcode-field', field: fieldWith('404', 0) },
  'another field': { kind: 'other-field', field: fieldWith('') },
} satisfies Record<string, WedgeTarget>

test.each([
  [{ key: 'F4' }, 'another field', 'pay'],
  [{ key: 'F4', altKey: true }, 'a button', undefined],
  [{ key: 'F7' }, 'a half-typed code', 'payByCard'],
  [{ key: 'Escape' }, 'the empty barcode field', 'giveUp'],
  [{ key: 'F8', repeat: true }, 'a button', undefined],
  [{ key: 'F6' }, 'a button', undefined],
  [{ key: '-' }, 'a button', 'decrease'],
  [{ key: '-', ctrlKey: true }, 'a button', undefined],
  [{ key: '=' }, 'the empty barcode field', 'increase'],
  [{ key: '-' }, 'the empty barcode field', undefined],
  [{ key: '-', code: 'NumpadSubtract' }, 'the empty barcode field', 'decrease'],
  [{ key: 'Delete' }, 'a half-typed code', undefined],
  [{ key: '+' }, 'a half-typed code', undefined],
  [{ key: '+' }, 'a refused code', 'increase'],
  [{ key: 'Delete' }, 'a refused code', undefined],
  [{ key: 'ArrowUp' }, 'a half-typed code', 'selectPrevious'],
  [{ key: 'Delete' }, 'another field', undefined],
] as const)('%o on %s is the shortcut %s', (stroke, target, shortcut) => {
  // Spread before the row's stroke, so a row names only what differs. A "-" without a code
  // therefore stands for the main keyboard's minus, not the keypad's.
  const plain = { code: '', repeat: false, ctrlKey: false, altKey: false, metaKey: false }
  expect(shortcutOf({ ...plain, ...stroke }, TARGETS[target])).toBe(shortcut)
})
