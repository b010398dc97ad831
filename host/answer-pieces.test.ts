/*
 * Checks that piecesOf cuts a list-like object just as it cuts an array; 600 rows leave the
 * outline and follow in slices of 250, 250 and 100.
 */
import { expect, test } from 'vitest'
import { piecesOf } from './answer-pieces.ts'

test.each([0, 3, 600])('a list of %i that only has a length and slices travels like an array', length => {
  const rows = Array.from({ length }, (_, id) => ({ id }))
  const list = { length, slice: (from: number, to: number) => rows.slice(from, to) }
  expect([...piecesOf({ total: length, rows: list })]).toEqual([...piecesOf({ total: length, rows })])
})
