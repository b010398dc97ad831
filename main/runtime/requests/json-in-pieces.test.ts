/*
 * Checks that the joined pieces equal the text of JSON.stringify, and that no piece grows far
 * beyond the 100,000 characters at which it is yielded.
 */
import { expect, test } from 'vitest'
import { jsonInPieces } from './json-in-pieces.ts'

test.each([
  ['a text', 'نص "quoted"'],
  ['empty lists and records', { rows: [], inner: {}, both: [[], {}] }],
  ['absent values', { absent: undefined, list: [undefined, [null, 1.5]], last: undefined }],
])('the pieces of %s make its JSON', (_, value) => {
  expect([...jsonInPieces(value)].join('')).toBe(JSON.stringify(value))
})

test('a long table comes in short pieces', () => {
  const table = { sections: [{ rows: Array.from({ length: 30_000 }, (_, row) => [row, 'حليب 😀', null]) }] }
  const pieces = [...jsonInPieces(table)]
  expect(pieces.join('')).toBe(JSON.stringify(table))
  expect(Math.max(...pieces.map(piece => piece.length))).toBeLessThan(101_000)
})

test('a long text, such as a file, is cut too', () => {
  const file = { name: 'a', data: 'ب"\n'.repeat(300_000) }
  const pieces = [...jsonInPieces(file)]
  expect(pieces.join('')).toBe(JSON.stringify(file))
  // Escaping turns each three characters of this text into five, so a slice of 100,000 becomes
  // about 166,667; the limit leaves room for that.
  expect(Math.max(...pieces.map(piece => piece.length))).toBeLessThan(200_000)
})
