/*
 * Checks what the table export schema fills in and where its limits lie. The cases build a small
 * valid table, replace parts of its only section and parse the result. Limits are mostly tried on
 * both sides, such as 30 and 31 columns.
 */
import { describe, expect, test } from 'vitest'
import { firstBreach } from './first-breach.ts'
import { tableExportInputSchema } from './table-export.ts'

/**
 * The spaces around ' Name ' and its missing kind are deliberate: the first test expects 'Name'
 * and 'text'.
 */
const section = { columns: [{ label: ' Name ' }, { label: 'Total', kind: 'money' }], rows: [] }
/**
 * The change replaces whole fields of the section, so given columns or rows aren't merged with the
 * defaults.
 */
const table = (change: object) => ({
  format: 'pdf',
  title: 'Sales',
  fileName: 'sales',
  sections: [{ ...section, ...change }],
})
/**
 * Every element is the same object, which keeps 50,001 rows cheap to build.
 */
const many = <Item>(count: number, item: Item): Item[] => Array.from({ length: count }, () => item)

test('fills in the direction and the kind of a column, and leaves the cells as they are', () => {
  // None of these rows is altered or padded: ' a ' keeps its spaces, and rows shorter than the two
  // columns pass.
  const rows = [[' a ', -0.5], [null], []]
  expect(tableExportInputSchema.parse(table({ rows, heading: null, footer: null }))).toEqual({
    format: 'pdf',
    title: 'Sales',
    fileName: 'sales',
    direction: 'rtl',
    sections: [
      {
        heading: null,
        columns: [
          { label: 'Name', kind: 'text' },
          { label: 'Total', kind: 'money' },
        ],
        rows,
        footer: null,
      },
    ],
  })
})

describe('a cell', () => {
  // The text is one character over the limit of 2000. Infinity is a number in JavaScript, but
  // z.number() refuses it.
  test.each(['x'.repeat(2001), true, ['a'], { a: 1 }, Number.POSITIVE_INFINITY, undefined])(
    'is never %j',
    cell => expect(firstBreach(tableExportInputSchema, table({ rows: [[cell]] }))).toMatch(/rows: 0: 0: /),
  )
})

test.each([
  ['30 columns', { columns: many(30, { label: 'c' }) }, true],
  ['31 columns', { columns: many(31, { label: 'c' }) }, false],
  ['no column', { columns: [] }, false],
  ['a blank label', { columns: [{ label: ' ' }] }, false],
  ['50,000 rows', { rows: many(50_000, ['x']) }, true],
  ['50,001 rows', { rows: many(50_001, ['x']) }, false],
  ['a row of 31 cells', { rows: [many(31, 0)] }, false],
  ['a footer of 31 cells', { footer: many(31, 0) }, false],
])('a section with %s', (_, change, accepted) => {
  expect(tableExportInputSchema.safeParse(table(change)).success).toBe(accepted)
})
