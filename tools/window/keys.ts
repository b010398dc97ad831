import { setTimeout as delay } from 'node:timers/promises'
import type { AttachedPage } from './attached-page.ts'

/** Windows virtual key codes. */
const NAMED: Readonly<Record<string, number>> = {
  Backspace: 8,
  Tab: 9,
  Enter: 13,
  Escape: 27,
  PageUp: 33,
  PageDown: 34,
  End: 35,
  Home: 36,
  ArrowLeft: 37,
  ArrowUp: 38,
  ArrowRight: 39,
  ArrowDown: 40,
  Insert: 45,
  Delete: 46,
  ...Object.fromEntries(Array.from({ length: 12 }, (_, index) => [`F${index + 1}`, 112 + index])),
}
const MODIFIERS: Readonly<Record<string, number>> = { Alt: 1, Control: 2, Shift: 8 }
export const SELECT_ALL = 'Control+a'
/** What the browser does on these strokes, which it doesn't do by itself when it has no window. */
const COMMANDS: Readonly<Record<string, readonly string[]>> = {
  [SELECT_ALL]: ['selectAll'],
  'Control+z': ['undo'],
}

/** Presses the keys in order: `F4`, `Shift+Tab` or a single character. */
export async function strike(page: AttachedPage, strokes: Iterable<string>): Promise<void> {
  const events = [...strokes].flatMap(eventsOf)
  await Promise.all(events.map(event => page.send('Input.dispatchKeyEvent', event)))
}

const TYPING_GAP_MS = 80

/** Presses the keys one by one, as a person does. */
export async function typeByHand(page: AttachedPage, strokes: readonly string[]): Promise<void> {
  for (const stroke of strokes) {
    await strike(page, [stroke])
    await delay(TYPING_GAP_MS)
  }
}

/** Holds a key down until the keyboard has repeated it once; `between` runs before the repeat. */
export async function hold(page: AttachedPage, key: string, between: () => Promise<void>): Promise<void> {
  const [down, up] = eventsOf(key)
  await page.send('Input.dispatchKeyEvent', down)
  await between()
  await page.send('Input.dispatchKeyEvent', { ...down, autoRepeat: true })
  await page.send('Input.dispatchKeyEvent', up)
}

/** What the Arabic layout has on the keys A to Z, without and with Shift. */
const ARABIC = 'ش لا ؤ ي ث ب ل ا ه ت ن م ة ى خ ح ض ق س ف ع ر ص ء غ ئ'.split(' ')
const ARABIC_SHIFTED = 'ِ لآ } ] ُ [ لأ أ ÷ ـ ، / ’ آ × ؛ َ ٌ ٍ لإ ‘ { ً ْ إ ~'.split(' ')

/** Scans a code with its Enter while the workstation's layout is Arabic: the same keys, other characters. */
export async function scanInArabic(page: AttachedPage, code: string): Promise<void> {
  const events = [...code].flatMap(character => {
    const isCapital = /[A-Z]/.test(character)
    const letter = (isCapital ? ARABIC_SHIFTED : ARABIC)[character.toUpperCase().charCodeAt(0) - 65]
    const key = letter ?? character.replace(/\d/, digit => String.fromCharCode(0x660 + Number(digit)))
    const stroke = { ...keyOf(character), key, modifiers: isCapital ? MODIFIERS.Shift : 0 }
    return [
      { ...stroke, text: key, type: 'keyDown' },
      { ...stroke, text: undefined, type: 'keyUp' },
    ]
  })
  await Promise.all(
    [...events, ...eventsOf('Enter')].map(event => page.send('Input.dispatchKeyEvent', event)),
  )
}

function eventsOf(stroke: string): object[] {
  const names = stroke.split(/(?<=[^+])\+/)
  const key = keyOf(names.pop() ?? '')
  const modifiers = names.reduce((sum, name) => sum + numberIn(MODIFIERS, name), 0)
  const isCommand = names.includes('Control') || names.includes('Alt')
  const text = isCommand ? undefined : key.text
  const commands = COMMANDS[stroke] ?? []
  return [
    { ...key, modifiers, commands, text, type: text === undefined ? 'rawKeyDown' : 'keyDown' },
    { ...key, modifiers, text: undefined, type: 'keyUp' },
  ]
}

function keyOf(key: string) {
  if ([...key].length > 1)
    return {
      key,
      code: key,
      windowsVirtualKeyCode: numberIn(NAMED, key),
      text: key === 'Enter' ? '\r' : undefined,
    }
  const onKeyboard = key.toUpperCase()
  const isLatin = /^[A-Z\d ]$/.test(onKeyboard)
  return {
    key,
    text: key,
    code: codeOf(onKeyboard),
    windowsVirtualKeyCode: isLatin ? onKeyboard.charCodeAt(0) : 0,
  }
}

function codeOf(character: string): string {
  if (character === ' ') return 'Space'
  if (/[A-Z]/.test(character)) return `Key${character}`
  return /\d/.test(character) ? `Digit${character}` : ''
}

function numberIn(table: Readonly<Record<string, number>>, name: string): number {
  const number = table[name]
  if (number === undefined) throw new Error(`No key has the name "${name}"`)
  return number
}
