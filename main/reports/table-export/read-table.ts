import { z } from 'zod'
import {
  type Cell,
  exportSectionSchema,
  MAX_ROWS,
  MAX_SECTIONS,
  type TableExportInput,
  tableExportInputSchema,
} from '#contract/table-export.ts'
import { rowSlices } from './row-slices.ts'

/** The table without a look into its rows. */
const outlineSchema = tableExportInputSchema.extend({
  sections: z
    .array(exportSectionSchema.extend({ rows: z.array(z.unknown()).max(MAX_ROWS) }))
    .min(1)
    .max(MAX_SECTIONS),
})

/** Checks the payload as `tableExportInputSchema` does, but lets other requests run between its rows. */
export async function readTable(payload: unknown): Promise<TableExportInput> {
  const outline = outlineSchema.parse(payload)
  const sections = []
  for (const section of outline.sections) {
    const rows: Cell[][] = []
    for await (const slice of rowSlices(section.rows))
      rows.push(...exportSectionSchema.shape.rows.parse(slice).map(withoutResidues))
    sections.push({ ...section, rows, footer: section.footer && withoutResidues(section.footer) })
  }
  return { ...outline, sections }
}

/** What is left of a sum that should be zero would show as "-0.00". */
const withoutResidues = (cells: readonly Cell[]): Cell[] =>
  cells.map(cell => (typeof cell === 'number' && Math.abs(cell) < 0.005 ? 0 : cell))
