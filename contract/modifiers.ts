/*
 * Defines what may be sent and what comes back when groups of product options are listed, saved
 * and linked to products. Input schemas trim names, set limits and fill in defaults; the summary
 * schemas describe stored records, where an absent value is null. The channel table at the end
 * ties both kinds to their calls.
 */
import { z } from 'zod'
import { moneySchema, recordIdSchema } from './building-blocks.ts'
import { defineChannels, typed } from './channel.ts'
import { formMessages } from './messages/form-messages.ts'
import { schemaText } from './messages/schema-texts.ts'
import { sortOrderSchema } from './shared-fields.ts'

const modifierSelectionTypeSchema = z.enum(['single', 'multiple'])
export type ModifierSelectionType = z.infer<typeof modifierSelectionTypeSchema>

export const MAX_MODIFIER_NAME_LENGTH = 120
/**
 * Trimming comes first, so a name of spaces only becomes empty and fails the minimum, and outer
 * spaces don't count towards the 120 characters.
 */
const nameSchema = z.string().trim().min(1).max(MAX_MODIFIER_NAME_LENGTH)
/**
 * Has no minimum: a blank field passes as an empty string, besides being left out altogether.
 */
const arabicNameSchema = z.string().trim().max(MAX_MODIFIER_NAME_LENGTH).optional()

const modifierOptionInputSchema = z.object({
  optionId: recordIdSchema.nullish(),
  name: nameSchema,
  nameAr: arabicNameSchema,
  price: moneySchema.default(0),
  sortOrder: sortOrderSchema,
  isActive: z.boolean().default(true),
})
/**
 * Inferred from the parsed output, so fields with a default, such as price and isActive, are
 * always present here although a caller may omit them.
 */
export type ModifierOptionInput = z.infer<typeof modifierOptionInputSchema>

/**
 * Defaults are filled in during parsing, so the receiver cannot tell an omitted field from its
 * default: a missing options list arrives as an empty one, and a missing isActive as true. Only
 * groupId and maxSelect can still arrive null or undefined.
 */
const saveModifierGroupInputSchema = z.object({
  groupId: recordIdSchema.nullish(),
  name: nameSchema,
  nameAr: arabicNameSchema,
  selectionType: modifierSelectionTypeSchema.default('multiple'),
  required: z.boolean().default(false),
  maxSelect: z.int().min(1).max(50).nullish(),
  sortOrder: sortOrderSchema,
  isActive: z.boolean().default(true),
  options: z.array(modifierOptionInputSchema).max(100, schemaText(formMessages.tooManyOptions)).default([]),
})
export type SaveModifierGroupInput = z.infer<typeof saveModifierGroupInputSchema>

/**
 * An empty list is valid, and the schema does not look for repeated ids. The look-up channel below
 * picks productId from this schema, so a change to that field affects both calls.
 */
const setProductModifierGroupsInputSchema = z.object({
  productId: recordIdSchema,
  groupIds: z.array(recordIdSchema).max(20, schemaText(formMessages.tooManyOptionGroups)),
})
export type SetProductModifierGroupsInput = z.infer<typeof setProductModifierGroupsInputSchema>

/** An option chosen on a cart line. */
export const selectedModifierInputSchema = z.object({
  optionId: recordIdSchema,
  quantity: z.int().min(1).max(50).default(1),
})

const modifierOptionSummarySchema = z.object({
  id: recordIdSchema,
  groupId: recordIdSchema,
  name: z.string(),
  nameAr: z.string().nullable(),
  price: z.number(),
  sortOrder: z.int(),
  isActive: z.boolean(),
})

const modifierGroupSummarySchema = z.object({
  id: recordIdSchema,
  name: z.string(),
  nameAr: z.string().nullable(),
  selectionType: modifierSelectionTypeSchema,
  required: z.boolean(),
  maxSelect: z.int().nullable(),
  sortOrder: z.int(),
  isActive: z.boolean(),
  options: z.array(modifierOptionSummarySchema),
})
export type ModifierGroupSummary = z.infer<typeof modifierGroupSummarySchema>

/** A group that a product offers, at its place among the product's groups. */
export interface ProductModifierLink {
  productId: string
  groupId: string
  sortOrder: number
  group: ModifierGroupSummary
}

/**
 * The names in args are keys of the request schema, so renaming a field there means renaming it
 * here too.
 */
export const modifiersChannels = defineChannels({
  modifiersListGroups: {
    channel: 'modifiers:list-groups',
    api: 'modifiers.listGroups',
    does: 'reads',
    browsers: 'signed in',
    result: z.array(modifierGroupSummarySchema),
  },
  modifiersSaveGroup: {
    channel: 'modifiers:save-group',
    api: 'modifiers.saveGroup',
    does: 'writes',
    browsers: 'signed in',
    request: saveModifierGroupInputSchema,
    result: modifierGroupSummarySchema,
  },
  modifiersSetProductGroups: {
    channel: 'modifiers:set-product-groups',
    api: 'modifiers.setProductGroups',
    does: 'writes',
    browsers: 'signed in',
    request: setProductModifierGroupsInputSchema,
    args: ['productId', 'groupIds'],
    answer: 'ok',
  },
  modifiersGetProductModifiers: {
    channel: 'modifiers:get-product-modifiers',
    api: 'modifiers.getProductModifiers',
    does: 'reads',
    isLookUp: true,
    browsers: 'signed in',
    request: setProductModifierGroupsInputSchema.pick({ productId: true }),
    args: ['productId'],
    result: typed<ProductModifierLink[]>(),
  },
})
