/*
 * Checks which character a key press stands for, given its key, its physical code and the
 * modifiers held; undefined means that it gives none.
 */
import { expect, test } from 'vitest'
import { resolveBarcodeChar } from './barcode-char.ts'

test.each([
  ['q', 'KeyA', '', 'q'],
  ['/', 'Slash', '', '/'],
  ['٤', 'Digit4', '', '4'],
  ['۶', '', '', '6'],
  ['ش', 'KeyA', '', 'a'],
  ['ش', 'KeyA', 'CapsLock', 'A'],
  ['ِ', 'KeyA', 'Shift', 'A'],
  ['ِ', 'KeyA', 'Shift CapsLock', 'a'],
  ['لا', 'KeyB', '', 'b'],
  [']', 'KeyD', 'Shift', 'D'],
  ['Unidentified', 'Numpad7', '', '7'],
  ['', 'Minus', '', '-'],
  ['ج', 'BracketLeft', '', 'ج'],
  ['Home', 'Numpad7', '', undefined],
  ['Unidentified', '', '', undefined],
])('"%s" on the key %s with "%s" means %s', (key, code, held, character) => {
  // `held` is one string of names, so "Shift CapsLock" answers true for both.
  const getModifierState = (name: string) => held.includes(name)
  expect(resolveBarcodeChar({ key, code, shiftKey: held.includes('Shift'), getModifierState })).toBe(
    character,
  )
})
