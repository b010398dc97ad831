import type { AttachedPage } from './attached-page.ts'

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
}
const MODIFIERS: Readonly<Record<string, number>> = { Alt: 1, Control: 2, Shift: 8 }
const SELECT_ALL = 'Control+a'

/** Strikes one key after the other: `F4`, `Shift+Tab` or a single character. */
export async function strike(page: AttachedPage, strokes: Iterable<string>): Promise<void> {
  const events = [...strokes].flatMap(eventsOf)
  await Promise.all(events.map(event => page.send('Input.dispatchKeyEvent', event)))
}

function eventsOf(stroke: string): object[] {
  const names = stroke.split(/(?<=[^+])\+/)
  const key = names.pop() ?? ''
  const modifiers = names.reduce((sum, name) => sum + modifier(name), 0)
  const types = modifiers & ~8 ? undefined : textOf(key)
  const event = { key, modifiers, code: codeOf(key), windowsVirtualKeyCode: numberOf(key) }
  return [
    {
      ...event,
      type: types === undefined ? 'rawKeyDown' : 'keyDown',
      text: types,
      commands: stroke === SELECT_ALL ? ['selectAll'] : [],
    },
    { ...event, type: 'keyUp' },
  ]
}

function modifier(name: string): number {
  const value = MODIFIERS[name]
  if (value === undefined) throw new Error(`No modifier key has the name ${name}`)
  return value
}

const isCharacter = (key: string): boolean => [...key].length === 1

function textOf(key: string): string | undefined {
  if (key === 'Enter') return '\r'
  return isCharacter(key) ? key : undefined
}

function codeOf(key: string): string {
  if (key === ' ') return 'Space'
  if (/^[a-z]$/i.test(key)) return `Key${key.toUpperCase()}`
  if (/^\d$/.test(key)) return `Digit${key}`
  return isCharacter(key) ? '' : key
}

function numberOf(key: string): number {
  const functionKey = /^F(\d+)$/.exec(key)
  if (functionKey) return 111 + Number(functionKey[1])
  if (isCharacter(key)) return /^[a-z\d ]$/i.test(key) ? key.toUpperCase().charCodeAt(0) : 0
  const number = NAMED[key]
  if (number === undefined) throw new Error(`No key has the name ${key}`)
  return number
}
