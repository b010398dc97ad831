/*
 * Defines the one call that reads the audit log: a page of entries, narrowed by text, entity,
 * category and time. The query is checked and given its paging defaults on the way in, and the
 * answer is a page of summaries with a count.
 */
import { z } from 'zod'
import { isoDateTimeSchema, pageFields, recordIdSchema } from './building-blocks.ts'
import { defineChannels } from './channel.ts'
import { countedPageOf, searchTextSchema } from './list-fields.ts'

const auditCategorySchema = z.enum([
  'all',
  'auth',
  'product',
  'sale',
  'inventory',
  'cash',
  'user',
  'settings',
  'backup',
])
export type AuditCategory = z.infer<typeof auditCategorySchema>

/**
 * An empty query is valid and becomes page 1 with 25 entries. The filters get no default, so a
 * missing category stays undefined and is distinct from "all".
 */
const auditListQuerySchema = z.object({
  ...pageFields,
  search: searchTextSchema.optional(),
  entity: z.string().trim().max(80).optional(),
  category: auditCategorySchema.optional(),
  dateFrom: isoDateTimeSchema.optional(),
  dateTo: isoDateTimeSchema.optional(),
})
export type AuditListQuery = z.infer<typeof auditListQuerySchema>

/**
 * Values may be of any shape, as each kind of entity has fields of its own.
 */
const auditedValuesSchema = z.record(z.string(), z.unknown()).nullable()

const auditLogSummarySchema = z.object({
  id: recordIdSchema,
  actorDisplayName: z.string().nullable(),
  action: z.string(),
  entity: z.string(),
  entityId: z.string().nullable(),
  oldValue: auditedValuesSchema,
  newValue: auditedValuesSchema,
  createdAt: isoDateTimeSchema,
})
export type AuditLogSummary = z.infer<typeof auditLogSummarySchema>

const auditListResultSchema = countedPageOf(auditLogSummarySchema)
export type AuditListResult = z.infer<typeof auditListResultSchema>

export const auditChannels = defineChannels({
  auditList: {
    channel: 'audit:list',
    api: 'audit.list',
    does: 'reads',
    browsers: 'signed in',
    request: auditListQuerySchema,
    result: auditListResultSchema,
  },
})
