/*
 * Defines how a supplier is entered, changed, listed and shown, and the channels that carry it.
 * Input passes through the full profile schema, which trims, fills in defaults and then applies
 * extra rules to registered Saudi suppliers. Create and update share the same field groups, and
 * update adds the supplier's id. Answers use a looser profile that keeps the field rules but not
 * the Saudi ones, so older records can still be shown.
 */
import { z } from 'zod'
import { isValidVatNumber } from '#common/buyer-vat.ts'
import { MAX_AMOUNT } from '#common/decimal.ts'
import { isoDateTimeSchema, recordIdSchema } from './building-blocks.ts'
import { defineChannels } from './channel.ts'
import { searchTextSchema } from './list-fields.ts'
import { formMessages } from './messages/form-messages.ts'
import type { Message } from './messages/message.ts'
import { procurementMessages, profileTextTooLong } from './messages/procurement-messages.ts'
import { schemaText } from './messages/schema-texts.ts'
import {
  procurementAttachmentListSchema,
  procurementAttachmentSummarySchema,
} from './procurement-attachments.ts'
import { productStatusFilterSchema } from './products.ts'
import { optionalText, trimmedText } from './shared-fields.ts'

/**
 * Trimming comes before the length check, so surrounding spaces don't count towards the limit. A
 * missing value becomes '', but null is refused. With a limit of 12, thirteen digits fail and
 * twelve digits between spaces pass.
 */
const profileText = (longest: number) =>
  z
    .string()
    .trim()
    .max(longest, schemaText(profileTextTooLong(longest)))
    .default('')
/**
 * One schema for the ordinary one-line fields; changing its limit changes all of them.
 */
const text = profileText(160)

/** Also read back from storage, so a stricter rule here hides the profiles that break it. */
export const supplierProfileSchema = z
  .object({
    legalName: text,
    entityType: z.enum(['company', 'establishment', 'individual', 'foreign']).default('establishment'),
    commercialRegistration: text,
    vatStatus: z.enum(['registered', 'unregistered', 'unknown']).default('unknown'),
    vatNumber: text,
    // length is checked again after upper-casing: "ß" becomes "SS"
    country: z
      .string(schemaText(procurementMessages.countryCode))
      .trim()
      .length(2, { abort: true })
      .toUpperCase()
      .length(2)
      .default('SA'),
    city: text,
    district: text,
    street: text,
    buildingNumber: profileText(12),
    postalCode: profileText(16),
    additionalNumber: profileText(12),
    contactName: text,
    telephone: profileText(32),
    paymentTerms: text,
    dueDays: z.int(schemaText(procurementMessages.dueDays)).min(0).max(3650).default(0),
    creditLimit: z
      .number(schemaText(procurementMessages.creditLimit))
      .min(0)
      .max(MAX_AMOUNT)
      .nullable()
      .default(null),
    notes: profileText(2000),
  })
  .superRefine((profile, context) => {
    // The country is already trimmed and upper-cased here, so ' sa ' counts as 'SA'. Everyone
    // else, including a supplier whose status is 'unknown', is bound by the field rules alone and
    // may leave the address empty.
    if (profile.vatStatus !== 'registered' || profile.country !== 'SA') return
    // Adds an issue instead of throwing, so one parse reports every field that needs attention.
    // The path ties the message to its field.
    const expectThat = (holds: boolean, field: keyof typeof profile, message: Message) => {
      if (!holds) context.addIssue({ code: 'custom', path: [field], message: schemaText(message) })
    }
    // The issues come out in the order of these calls, and a test relies on that order.
    expectThat(isValidVatNumber(profile.vatNumber), 'vatNumber', procurementMessages.supplierVatNumber)
    // Comparing with '' is enough, because a value of spaces has already been trimmed to it.
    for (const field of ['legalName', 'city', 'district', 'street'] as const)
      expectThat(profile[field] !== '', field, procurementMessages.registeredSupplierField)
    // [0-9] admits only ASCII digits, so '١٢٣٤' is refused although it has four digits. The field
    // itself allows 12 characters, since other suppliers aren't held to this form.
    expectThat(
      /^[0-9]{4}$/.test(profile.buildingNumber),
      'buildingNumber',
      procurementMessages.buildingNumber,
    )
    // '1234' is short enough for the field's own limit of 16 but fails here for want of a fifth
    // digit.
    expectThat(/^[0-9]{5}$/.test(profile.postalCode), 'postalCode', procurementMessages.postalCode)
    // Exactly four digits: '4321' passes and '43210' doesn't.
    expectThat(
      /^[0-9]{4}$/.test(profile.additionalNumber),
      'additionalNumber',
      procurementMessages.additionalNumber,
    )
  })
/**
 * The type after parsing: fields with a default are always present, so readers need no check for
 * undefined.
 */
export type SupplierProfile = z.infer<typeof supplierProfileSchema>

/**
 * Each call parses anew and returns a fresh object. It can't fail on the Saudi rules, because
 * vatStatus defaults to 'unknown'.
 */
export const emptySupplierProfile = (): SupplierProfile => supplierProfileSchema.parse({})

/**
 * A plain group of fields, not a schema, so that create and update can spread it. Leaving out the
 * profile keeps it undefined, but a profile that is sent gets defaults for its missing fields:
 * without a city it arrives with ''.
 */
const supplierFile = {
  profile: supplierProfileSchema.optional(),
  productIds: z.array(recordIdSchema).max(5000).optional(),
  attachments: procurementAttachmentListSchema.optional(),
}
/**
 * Apart from the supplierId of an update, the name is the one field that must be given; it needs 1
 * to 120 characters.
 */
const supplierCard = {
  name: trimmedText(1, 120, schemaText(formMessages.supplierName)),
  phone: optionalText(32),
  email: optionalText(120),
}

export const createSupplierInputSchema = z.object({ ...supplierFile, ...supplierCard })
export type CreateSupplierInput = z.infer<typeof createSupplierInputSchema>

/** An absent profile or product list stays as stored; attachments are added to the stored ones. */
const updateSupplierInputSchema = z.object({
  ...supplierFile,
  supplierId: recordIdSchema,
  ...supplierCard,
})
export type UpdateSupplierInput = z.infer<typeof updateSupplierInputSchema>

/**
 * An empty query is valid and asks for active suppliers without a search text.
 */
const supplierListQuerySchema = z.object({
  search: searchTextSchema.default(''),
  status: productStatusFilterSchema.default('active'),
})
export type SupplierListQuery = z.infer<typeof supplierListQuerySchema>

/**
 * Taking only the shape of the profile schema drops its superRefine. A registered 'SA' profile
 * with an empty vatNumber is refused as input but passes here, while lengths, enums and defaults
 * still apply.
 */
export const safeSupplierSummarySchema = z.object({
  payablesAccount: z.object({ code: z.string(), name: z.string() }).nullish(),
  supplierNumber: z.string().optional(),
  /** An old purchase keeps one that was entered by the rules of its time. */
  profile: z.object(supplierProfileSchema.shape).optional(),
  productIds: z.array(recordIdSchema).optional(),
  attachments: z.array(procurementAttachmentSummarySchema).optional(),
  id: recordIdSchema,
  name: z.string(),
  phone: z.string().nullable(),
  email: z.string().nullable(),
  /** What the shop owes the supplier. */
  balance: z.number(),
  isActive: z.boolean(),
  createdAt: isoDateTimeSchema,
})
export type SafeSupplierSummary = z.infer<typeof safeSupplierSummarySchema>

/**
 * Extends the summary, so a field added there appears in the detail as well.
 */
const supplierDetailSummarySchema = safeSupplierSummarySchema.extend({
  purchaseCount: z.int(),
  lastPurchaseAt: isoDateTimeSchema.nullable(),
})
export type SupplierDetailSummary = z.infer<typeof supplierDetailSummarySchema>

/**
 * Each of the four writes answers with the supplier's summary, so a caller gets its state without
 * a second request. Get, disable and enable take a bare id, not an object, and leave its check to
 * the service. The list is a plain array without pages.
 */
export const suppliersChannels = defineChannels({
  suppliersList: {
    channel: 'suppliers:list',
    api: 'suppliers.list',
    does: 'reads',
    browsers: 'signed in',
    request: supplierListQuerySchema,
    result: z.array(safeSupplierSummarySchema),
  },
  suppliersGet: {
    channel: 'suppliers:get',
    api: 'suppliers.get',
    does: 'reads',
    browsers: 'signed in',
    request: recordIdSchema,
    requestCheckedBy: 'service',
    result: supplierDetailSummarySchema,
  },
  suppliersCreate: {
    channel: 'suppliers:create',
    api: 'suppliers.create',
    does: 'writes',
    browsers: 'signed in',
    request: createSupplierInputSchema,
    result: safeSupplierSummarySchema,
  },
  suppliersUpdate: {
    channel: 'suppliers:update',
    api: 'suppliers.update',
    does: 'writes',
    browsers: 'signed in',
    request: updateSupplierInputSchema,
    result: safeSupplierSummarySchema,
  },
  suppliersDisable: {
    channel: 'suppliers:disable',
    api: 'suppliers.disable',
    does: 'writes',
    browsers: 'signed in',
    request: recordIdSchema,
    requestCheckedBy: 'service',
    result: safeSupplierSummarySchema,
  },
  suppliersEnable: {
    channel: 'suppliers:enable',
    api: 'suppliers.enable',
    does: 'writes',
    browsers: 'signed in',
    request: recordIdSchema,
    requestCheckedBy: 'service',
    result: safeSupplierSummarySchema,
  },
})
