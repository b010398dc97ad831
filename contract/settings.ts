/*
 * Declares the requests and results for reading and changing the settings: branch, system, invoice
 * numbering, e-invoicing, business track and the user's own password. Input schemas trim and limit
 * what a form sends, while the summaries describe what comes back with looser rules. An update of
 * the branch, the system or the invoice settings answers with the same summary schema that the
 * full settings nest, so a screen can replace that part with the answer. The table at the end
 * binds the schemas to their channels.
 */
import { z } from 'zod'
import { passwordSchema } from './access.ts'
import {
  setTrackInputSchema,
  setTrackResultSchema,
  templateLayoutSchema,
  trackResultSchema,
} from './business-track.ts'
import { defineChannels } from './channel.ts'
import { formMessages } from './messages/form-messages.ts'
import { schemaText } from './messages/schema-texts.ts'
import { emailSchema, optionalText, trimmedText } from './shared-fields.ts'

/**
 * Shared by the update, where the mode may be left out, and the summary, where it must be present.
 */
const barcodeScanModeSchema = z.enum(['keyboard', 'serial'])
export type BarcodeScanMode = z.infer<typeof barcodeScanModeSchema>

/** Whether the service charge counts before or after VAT. */
const serviceChargePolicySchema = z.enum(['before_tax', 'after_tax'])
export type ServiceChargePolicy = z.infer<typeof serviceChargePolicySchema>

/** A field that is left out keeps what is stored, except the contacts, which are cleared. */
export const updateBranchProfileInputSchema = z.object({
  name: trimmedText(1, 120, schemaText(formMessages.branchName)),
  code: trimmedText(1, 32, schemaText(formMessages.branchCode)),
  address: optionalText(240),
  phone: optionalText(40),
  email: z.union([z.string().trim().pipe(emailSchema), z.literal('')]).nullish(),
  templateLayout: templateLayoutSchema.optional(),
  returnPolicy: optionalText(500),
  serviceChargePolicy: serviceChargePolicySchema.optional(),
})
/**
 * An e-mail here is a trimmed address, an empty text, null or undefined. The empty text passes
 * through the second member of the union, which compares the text as sent. Three spaces therefore
 * match neither member: the first trims them to nothing, which is no address, and the second sees
 * three characters.
 */
export type UpdateBranchProfileInput = z.infer<typeof updateBranchProfileInputSchema>

/**
 * Missing contacts are null here, never left out. The e-mail is a plain string, so a stored
 * address that the input rule would refuse can still be shown. Layout and service charge policy
 * are optional in the update but required here, so whoever builds the summary must supply a value.
 */
const branchProfileSummarySchema = z.object({
  name: z.string(),
  code: z.string(),
  address: z.string().nullable(),
  phone: z.string().nullable(),
  email: z.string().nullable(),
  configured: z.boolean(),
  templateLayout: templateLayoutSchema,
  returnPolicy: z.string().nullable(),
  serviceChargePolicy: serviceChargePolicySchema,
})
export type BranchProfileSummary = z.infer<typeof branchProfileSummarySchema>

/**
 * Serves both the code and the symbol, so any text of 1 to 8 characters after trimming passes for
 * either; it isn't compared with a list of currencies.
 */
const currencyText = trimmedText(1, 8, schemaText(formMessages.currency))

/** A field that is left out keeps what is stored. */
export const updateSystemSettingsInputSchema = z.object({
  currencyCode: currencyText,
  currencySymbol: currencyText,
  defaultTaxRate: z.number(schemaText(formMessages.taxRate)).min(0).max(100),
  barcodePrefix: z.string().trim().max(16).optional(),
  barcodeScanMode: barcodeScanModeSchema.optional(),
  expiryWarningDays: z.int().min(0).max(365).optional(),
})
export type UpdateSystemSettingsInput = z.infer<typeof updateSystemSettingsInputSchema>

/**
 * The rate comes twice, as the whole number `defaultTaxRateBps` and as `defaultTaxRate`, which may
 * have a fraction. Nothing here checks that they agree, so code that sets one has to set the
 * other. The update takes only the second, from 0 to 100.
 */
const systemSettingsSummarySchema = z.object({
  currencyCode: z.string(),
  currencySymbol: z.string(),
  defaultTaxRateBps: z.int(),
  defaultTaxRate: z.number(),
  barcodePrefix: z.string(),
  barcodeScanMode: barcodeScanModeSchema,
  expiryWarningDays: z.int().default(30),
})
/**
 * `expiryWarningDays` is a plain number here, since parsing puts 30 where it is missing.
 */
export type SystemSettingsSummary = z.infer<typeof systemSettingsSummarySchema>

/**
 * An empty prefix is refused with the same message as one over 16 characters.
 */
const invoicePrefix = trimmedText(1, 16, schemaText(formMessages.numberPrefix))

/**
 * Both prefixes must be sent even if only one changes. The next numbers can't be set this way: a
 * `saleNextNumber` sent along is dropped in parsing.
 */
const updateInvoiceSettingsInputSchema = z.object({
  salePrefix: invoicePrefix,
  purchasePrefix: invoicePrefix,
})
export type UpdateInvoiceSettingsInput = z.infer<typeof updateInvoiceSettingsInputSchema>

const invoiceSettingsSummarySchema = z.object({
  salePrefix: z.string(),
  saleNextNumber: z.int(),
  purchasePrefix: z.string(),
  purchaseNextNumber: z.int(),
})
export type InvoiceSettingsSummary = z.infer<typeof invoiceSettingsSummarySchema>

/** The seller's e-invoicing record as the settings show it. Its times are empty until one is stored. */
export const zatcaConfigurationSchema = z.object({
  id: z.string(),
  branchId: z.string(),
  environment: z.enum(['not_configured', 'sandbox', 'simulation', 'production']),
  vatNumber: z.string().nullable(),
  crNumber: z.string().nullable(),
  buildingNumber: z.string().nullable(),
  street: z.string().nullable(),
  streetAr: z.string().nullable(),
  district: z.string().nullable(),
  districtAr: z.string().nullable(),
  city: z.string().nullable(),
  cityAr: z.string().nullable(),
  postalCode: z.string().nullable(),
  country: z.string().default('SA'),
  invoiceTypes: z.string(),
  isEnabled: z.boolean(),
  createdAt: z.string(),
  updatedAt: z.string(),
})
/**
 * Parsing keeps only the declared fields, which is how a private key on the stored record stays
 * out of the answer. A new field stays hidden until it is added to the schema, so add one only if
 * the settings may show it.
 */
export type ZatcaConfiguration = z.infer<typeof zatcaConfigurationSchema>

/**
 * The e-invoicing part may be missing here, whereas `settingsGetZatcaConfiguration` has to answer
 * with a whole record.
 */
const settingsSummarySchema = z.object({
  branch: branchProfileSummarySchema,
  system: systemSettingsSummarySchema,
  invoice: invoiceSettingsSummarySchema,
  zatca: zatcaConfigurationSchema.optional(),
})
export type SettingsSummary = z.infer<typeof settingsSummarySchema>

/**
 * The current password is held only to 1 to 128 characters, so one too short for the new-password
 * rule can still be entered to replace it. The comparison is exact, including case and spaces. Its
 * `path` puts the mismatch on the repeated field; without it the issue would have an empty path,
 * and `schemaRefusal` would find no field to name.
 */
export const changeOwnPasswordInputSchema = z
  .object({
    currentPassword: z.string().min(1, schemaText(formMessages.currentPassword)).max(128),
    newPassword: passwordSchema,
    confirmPassword: passwordSchema,
  })
  .refine(input => input.newPassword === input.confirmPassword, {
    path: ['confirmPassword'],
    message: schemaText(formMessages.passwordsMismatch),
  })
export type ChangeOwnPasswordInput = z.infer<typeof changeOwnPasswordInputSchema>

/**
 * The result can only say yes, so a refused change has to reach the caller as an error.
 */
const changePasswordResultSchema = z.object({ ok: z.literal(true) })
export type ChangePasswordResult = z.infer<typeof changePasswordResultSchema>

/**
 * The password entry has an `auth:` channel but a `settings.` API path, so the one can't be
 * derived from the other. No entry here sets `takesKey`, unlike those that start or end a shift.
 */
export const settingsChannels = defineChannels({
  authChangePassword: {
    channel: 'auth:change-password',
    api: 'settings.changePassword',
    does: 'writes',
    browsers: 'signed in',
    request: changeOwnPasswordInputSchema,
    result: changePasswordResultSchema,
  },
  settingsGet: {
    channel: 'settings:get',
    api: 'settings.get',
    does: 'reads',
    browsers: 'signed in',
    result: settingsSummarySchema,
  },
  settingsGetBranch: {
    channel: 'settings:get-branch',
    api: 'settings.getBranch',
    does: 'reads',
    browsers: 'signed in',
    result: branchProfileSummarySchema,
  },
  settingsGetZatcaConfiguration: {
    channel: 'settings:get-zatca-configuration',
    api: 'settings.getZatcaConfiguration',
    does: 'reads',
    browsers: 'signed in',
    result: zatcaConfigurationSchema,
  },
  settingsUpdateBranch: {
    channel: 'settings:update-branch',
    api: 'settings.updateBranch',
    does: 'writes',
    browsers: 'signed in',
    request: updateBranchProfileInputSchema,
    result: branchProfileSummarySchema,
  },
  settingsUpdateSystem: {
    channel: 'settings:update-system',
    api: 'settings.updateSystem',
    does: 'writes',
    browsers: 'signed in',
    request: updateSystemSettingsInputSchema,
    result: systemSettingsSummarySchema,
  },
  settingsUpdateInvoice: {
    channel: 'settings:update-invoice',
    api: 'settings.updateInvoice',
    does: 'writes',
    browsers: 'signed in',
    request: updateInvoiceSettingsInputSchema,
    result: invoiceSettingsSummarySchema,
  },
  settingsGetTrack: {
    channel: 'settings:get-track',
    api: 'settings.getTrack',
    does: 'reads',
    browsers: 'signed in',
    result: trackResultSchema,
  },
  settingsSetTrack: {
    channel: 'settings:set-track',
    api: 'settings.setTrack',
    does: 'writes',
    browsers: 'signed in',
    request: setTrackInputSchema,
    result: setTrackResultSchema,
  },
})
