/*
 * Sample tables for the export tests: a small section with a column of each kind, a whole table
 * around it, and grids of any size whose cells can be told apart.
 */
import type { Cell, ExportTable } from '#contract/table-export.ts'

type Section = ExportTable['sections'][number]

export const SALES: Section = {
  heading: 'By product',
  columns: [
    { label: 'Product' },
    { label: 'Day', kind: 'date' },
    { label: 'Units', kind: 'number' },
    { label: 'Total', kind: 'money' },
  ],
  rows: [['Tea', '2027-02-01', 1200, 12_000.5]],
}

/**
 * Changes replace whole fields, so a test that passes sections loses SALES unless it names it
 * again.
 */
export const testTable = (changes: Partial<ExportTable> = {}): ExportTable => ({
  title: 'Sales',
  fileName: 'sales',
  direction: 'ltr',
  sections: [SALES],
  ...changes,
})

/** Columns "C1", "C2", …, and rows whose cells say where they stand: "R1C1", "R1C2", … */
export const gridSection = (columns: number, rows = 1): Section => ({
  columns: Array.from({ length: columns }, (_, column) => ({ label: `C${column + 1}` })),
  rows: Array.from({ length: rows }, (_, row): Cell[] =>
    Array.from({ length: columns }, (_, column) => `R${row + 1}C${column + 1}`),
  ),
})
