import { z } from 'zod'
import { pageOf } from './building-blocks.ts'
import { formMessages } from './form-messages.ts'

/** The text that a list is searched for. */
export const searchTextSchema = z.string().trim().max(120, formMessages.search.en)

export const countSchema = z.int().min(0)

/** A page of records whose numbers are held to their bounds. */
export const countedPageOf = <Item extends z.ZodType>(item: Item) =>
  pageOf(item).extend({ total: countSchema, page: z.int().min(1), pageSize: z.int().min(1) })
