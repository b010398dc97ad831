/*
 * Describes tables to be written as PDF or Excel files, and a second channel for files whose
 * content is already made. A table holds sections, each with columns, rows and an optional footer,
 * and parsing fills in the direction and column kinds. Screens work with the type before parsing,
 * so they may leave those defaults out.
 */
import { z } from 'zod'
import { defineChannels, typed } from './channel.ts'
import { textDirectionSchema } from './printing.ts'
import { optionalText } from './shared-fields.ts'

/**
 * Texts aren't trimmed, unlike labels and titles. An empty cell is null; undefined and booleans
 * are refused.
 */
const cell = z.union([z.string().max(2000), z.number(), z.null()])
export type Cell = z.infer<typeof cell>

export const MAX_SECTIONS = 20
export const MAX_ROWS = 50_000
/**
 * Bounds the columns as well as the cells of a row or footer.
 */
const MAX_COLUMNS = 30
/**
 * The length isn't compared with the section's columns, so a shorter or empty row is valid.
 */
const cells = z.array(cell).max(MAX_COLUMNS)

/**
 * Trimming precedes min(1), so a label of spaces is refused.
 */
const exportColumnSchema = z.object({
  label: z.string().trim().min(1).max(120),
  kind: z.enum(['text', 'money', 'number', 'date']).default('text'),
})
export type ExportColumn = z.infer<typeof exportColumnSchema>

/**
 * Needs at least one column, but rows may be empty.
 */
export const exportSectionSchema = z.object({
  heading: optionalText(200),
  columns: z.array(exportColumnSchema).min(1).max(MAX_COLUMNS),
  rows: z.array(cells).max(MAX_ROWS),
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
  sections: z.array(exportSectionSchema).min(1).max(MAX_SECTIONS),
})
/**
 * The parsed form, in which direction and each column's kind are always set.
 */
export type TableExportInput = z.infer<typeof tableExportInputSchema>
export type ExportFormat = TableExportInput['format']

/** What a screen describes; its export buttons add the format. */
export type ExportTable = Omit<z.input<typeof tableExportInputSchema>, 'format'>

/** Not saved: the user cancelled the save dialog. */
export type TableExportResult = { saved: true; filePath: string } | { saved: false; filePath: null }

/** A file that a screen offers as a download, on the desktop. */
const exportFileInputSchema = z.object({
  fileName: z.string().min(1).max(1000),
  dataBase64: z.string().max(200_000_000),
})
export type ExportFileInput = z.infer<typeof exportFileInputSchema>

/**
 * Both channels are closed to browsers. exportFile takes its content as Base64, where four
 * characters carry three bytes: 200,000,000 characters hold at most 150,000,000 bytes.
 */
export const tableExportChannels = defineChannels({
  exportTable: {
    channel: 'export:table',
    api: 'exports.table',
    does: 'writes',
    browsers: 'closed',
    request: tableExportInputSchema,
    checkedInSlices: true,
    result: typed<TableExportResult>(),
  },
  exportFile: {
    channel: 'export:file',
    api: 'exports.file',
    does: 'writes',
    browsers: 'closed',
    answersToTheEnd: true,
    outsideTable: true,
    request: exportFileInputSchema,
    result: z.object({ filePath: z.string().nullable() }),
  },
})
