import { z } from 'zod'
import { pageOf } from './building-blocks.ts'
import { formMessages } from './messages/form-messages.ts'
import { schemaText } from './messages/schema-texts.ts'

/** The text that a list is searched for. */
export const searchTextSchema = z.string().trim().max(120, schemaText(formMessages.search))

export const countSchema = z.int().min(0)

/** Like `pageOf`, with lower bounds on `total`, `page` and `pageSize`. */
export const countedPageOf = <Item extends z.ZodType>(item: Item) =>
  pageOf(item).extend({ total: countSchema, page: z.int().min(1), pageSize: z.int().min(1) })
