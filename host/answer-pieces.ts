import type { AnswerPiece } from './in-page/port-message.ts'

// each is about a millisecond at every stop on the way to the page
const ITEMS_AT_ONCE = 250
const CHARACTERS_AT_ONCE = 100_000

interface List {
  readonly length: number
  slice(from: number, to: number): unknown[]
}
const isList = (value: unknown): value is List =>
  typeof value === 'object' && value !== null && 'slice' in value && typeof value.slice === 'function'

const mostAtOnce = (value: string | List): number =>
  typeof value === 'string' ? CHARACTERS_AT_ONCE : ITEMS_AT_ONCE

/** Takes plain data apart: first its outline, in which long lists and texts are empty, then those in slices. */
export function* piecesOf(answer: unknown): Generator<AnswerPiece> {
  const leftOut: { path: string[]; long: string | List }[] = []
  function outlineOf(value: unknown, path: string[]): unknown {
    if ((typeof value === 'string' || isList(value)) && value.length > mostAtOnce(value)) {
      leftOut.push({ path, long: value })
      return value.slice(0, 0)
    }
    if (isList(value) && !Array.isArray(value)) return value.slice(0, value.length)
    if (typeof value !== 'object' || value === null) return value
    const fields = Object.entries(value).map(([name, field]) => [name, outlineOf(field, [...path, name])])
    return Array.isArray(value) ? fields.map(([, item]) => item) : Object.fromEntries(fields)
  }
  yield { outline: outlineOf(answer, []) }
  for (const { path, long } of leftOut)
    for (let from = 0; from < long.length; from += mostAtOnce(long))
      yield { path, more: long.slice(from, from + mostAtOnce(long)) }
}
