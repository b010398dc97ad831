import { toAsciiDigits } from '#common/unicode-text.ts'

type KeyPress = Pick<KeyboardEvent, 'key' | 'code' | 'shiftKey' | 'getModifierState'>

export const isAlnum = (character: string): boolean => /^[0-9A-Za-z]$/.test(character)

/** The character that a scanner meant by this key, whatever the keyboard layout made of it. */
export function resolveBarcodeChar(press: KeyPress): string | undefined {
  const { key } = press
  if (typeof key !== 'string') return undefined // the browser's autofill sends key events without one
  // one key can give two letters, as "لا" on the Arabic layout
  const isNamedKey = key.length > 1 && key !== 'Unidentified' && !/^[\u007f-\uffff]+$/.test(key)
  if (isNamedKey) return undefined

  const text = toAsciiDigits(key)
  // with Shift, the Arabic layout has ASCII signs on letter keys: a scanner's D arrives as "]"
  const isShiftedLetter = press.shiftKey && press.code.startsWith('Key') && !isAlnum(text)
  if (/^[ -~]$/.test(text) && !isShiftedLetter) return text
  return onLatinLayout(press) ?? (key.length === 1 ? key : undefined)
}

function onLatinLayout(press: KeyPress): string | undefined {
  if (press.code === 'Minus' || press.code === 'NumpadSubtract') return '-'
  const [, letter, digit] = /^(?:Key([A-Z])|(?:Digit|Numpad)(\d))$/.exec(press.code) ?? []
  const isCapital = press.shiftKey !== press.getModifierState('CapsLock')
  return digit ?? (isCapital ? letter : letter?.toLowerCase())
}
