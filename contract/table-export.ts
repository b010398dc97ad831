import { z } from 'zod'
import { defineChannels } from './channel.ts'
import { textDirectionSchema } from './printing.ts'
import { optionalText } from './shared-fields.ts'

export const cell = z.union([z.string().max(2000), z.number(), z.null()])
export type Cell = z.infer<typeof cell>

const MOST_COLUMNS = 30
const cells = z.array(cell).max(MOST_COLUMNS)

export const exportColumnSchema = z.object({
  label: z.string().trim().min(1).max(120),
  kind: z.enum(['text', 'money', 'number', 'date']).default('text'),
})
export type ExportColumn = z.infer<typeof exportColumnSchema>

export const exportSectionSchema = z.object({
  heading: optionalText(200),
  columns: z.array(exportColumnSchema).min(1).max(MOST_COLUMNS),
  rows: z.array(cells).max(50_000),
  footer: cells.nullish(),
})
export type ExportSection = z.infer<typeof exportSectionSchema>

/** Any table of any screen, to be written to a file. */
export const tableExportInputSchema = z.object({
  format: z.enum(['pdf', 'xlsx']),
  title: z.string().trim().min(1).max(200),
  subtitle: optionalText(300),
  fileName: z.string().trim().min(1).max(120),
  direction: textDirectionSchema.default('rtl'),
  sections: z.array(exportSectionSchema).min(1).max(20),
})
export type TableExportInput = z.infer<typeof tableExportInputSchema>

export const tableExportChannels = defineChannels({
  exportTable: { channel: 'export:table', api: 'exports.table', request: tableExportInputSchema },
})
