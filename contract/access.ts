/*
 * Defines what the calls for signing in, users, roles and permissions accept and return, and the
 * channels that carry them. The input schemas are put together from a few shared fields, so a user
 * name, a password or a role's name obeys one rule wherever it is entered, with the message for
 * the form attached. The types are inferred from the schemas and can't drift from them.
 * `accessChannels` at the end joins the schemas to channel names and API paths, and states for
 * each call whether it reads or writes and which browsers it is open to.
 */
import { z } from 'zod'
import { isoDateTimeSchema, pageFields, recordIdSchema } from './building-blocks.ts'
import { defineChannels } from './channel.ts'
import { countedPageOf, searchTextSchema } from './list-fields.ts'
import { formMessages } from './messages/form-messages.ts'
import { schemaText } from './messages/schema-texts.ts'
import { PERMISSION_KEYS } from './permissions.ts'
import { productStatusFilterSchema } from './products.ts'
import { trimmedText } from './shared-fields.ts'

/**
 * Used in requests and results alike, so a key taken out of `PERMISSION_KEYS` no longer fits a
 * role or user that still holds it.
 */
const permissionKeySchema = z.enum(PERMISSION_KEYS)

/**
 * Letters and digits of any script pass, so "سارة٢٣" is a valid name, but spaces, "@" and
 * combining marks are not. The `u` flag is what makes `\p{L}` and `\p{N}` work.
 */
const usernameSchema = trimmedText(3, 64, schemaText(formMessages.username)).regex(
  /^[\p{L}\p{N}._-]+$/u,
  schemaText(formMessages.usernameSigns),
)
const displayNameSchema = trimmedText(2, 120, schemaText(formMessages.displayName))
// not trimmed: spaces belong to the password
export const passwordSchema = z
  .string()
  .min(8, schemaText(formMessages.password))
  .max(128, schemaText(formMessages.password))

/**
 * The mismatch is reported on `confirmPassword`, so that a form can show it at that field. The
 * passwords are compared as typed: one trailing space makes them differ.
 */
export const bootstrapInputSchema = z
  .object({
    username: usernameSchema,
    displayName: displayNameSchema,
    password: passwordSchema,
    confirmPassword: passwordSchema,
  })
  .refine(input => input.password === input.confirmPassword, {
    path: ['confirmPassword'],
    message: schemaText(formMessages.passwordsMismatch),
  })
export type BootstrapInput = z.infer<typeof bootstrapInputSchema>

/**
 * Login applies the same rules as creating a user. Tightening either field would therefore also
 * shut out existing users whose name or password no longer fits.
 */
export const loginInputSchema = z.object({ username: usernameSchema, password: passwordSchema })
export type LoginInput = z.infer<typeof loginInputSchema>

/**
 * Absent fields are filled in, with "" and "all", so the inferred type has both `search` and
 * `status` as required.
 */
const userListQuerySchema = z.object({
  search: searchTextSchema.default(''),
  status: productStatusFilterSchema.default('all'),
  ...pageFields,
})
export type UserListQuery = z.infer<typeof userListQuerySchema>

/**
 * At least one role and at most 20, with one message for both limits. Repeated ids are not refused
 * here.
 */
const roleIdsSchema = z
  .array(recordIdSchema)
  .min(1, schemaText(formMessages.roles))
  .max(20, schemaText(formMessages.roles))

const createUserInputSchema = z.object({
  username: usernameSchema,
  displayName: displayNameSchema,
  password: passwordSchema,
  roleIds: roleIdsSchema,
})
export type CreateUserInput = z.infer<typeof createUserInputSchema>

/**
 * A password may be left out but not sent empty, as "" fails the minimum of 8. Roles are not part
 * of this input: they are changed with `assignRolesInputSchema`.
 */
const updateUserInputSchema = z.object({
  userId: recordIdSchema,
  username: usernameSchema,
  displayName: displayNameSchema,
  password: passwordSchema.optional(),
})
export type UpdateUserInput = z.infer<typeof updateUserInputSchema>

const assignRolesInputSchema = z.object({ userId: recordIdSchema, roleIds: roleIdsSchema })
export type AssignRolesInput = z.infer<typeof assignRolesInputSchema>

const roleNameSchema = trimmedText(2, 80, schemaText(formMessages.roleName))
const roleDescriptionSchema = trimmedText(2, 240, schemaText(formMessages.roleDescription))

/**
 * Unlike a user name, the key takes only lower-case Latin letters, digits, dots, underscores and
 * hyphens. Capitals are refused, not converted.
 */
const createRoleInputSchema = z.object({
  key: trimmedText(2, 64, schemaText(formMessages.roleKey)).regex(
    /^[a-z0-9._-]+$/,
    schemaText(formMessages.roleKey),
  ),
  name: roleNameSchema,
  description: roleDescriptionSchema,
})
export type CreateRoleInput = z.infer<typeof createRoleInputSchema>

/**
 * There is no `key` here, and `z.object` drops fields it doesn't know, so a key sent along doesn't
 * come through parsing.
 */
const updateRoleInputSchema = z.object({
  roleId: recordIdSchema,
  name: roleNameSchema,
  description: roleDescriptionSchema,
  isActive: z.boolean(),
})
export type UpdateRoleInput = z.infer<typeof updateRoleInputSchema>

/**
 * An empty list is valid. The limit is the number of keys there are, so the full set passes and
 * anything longer must repeat a key.
 */
const updateRolePermissionsInputSchema = z.object({
  roleId: recordIdSchema,
  permissionKeys: z.array(permissionKeySchema).max(PERMISSION_KEYS.length),
})
export type UpdateRolePermissionsInput = z.infer<typeof updateRolePermissionsInputSchema>

const bootstrapStatusSchema = z.object({ required: z.boolean() })
export type BootstrapStatus = z.infer<typeof bootstrapStatusSchema>

/**
 * Names are plain strings in results: the limits on input are not applied again, so a stored name
 * that breaks a newer rule still fits.
 */
const authenticatedUserSchema = z.object({
  id: recordIdSchema,
  username: z.string(),
  displayName: z.string(),
  roles: z.array(z.object({ key: z.string(), name: z.string() })),
  permissions: z.array(permissionKeySchema),
})
export type AuthenticatedUser = z.infer<typeof authenticatedUserSchema>

const safeRoleSummarySchema = z.object({
  id: recordIdSchema,
  key: z.string(),
  name: z.string(),
  description: z.string(),
  isSystem: z.boolean(),
  isActive: z.boolean(),
  permissionKeys: z.array(permissionKeySchema),
})
export type SafeRoleSummary = z.infer<typeof safeRoleSummarySchema>

/**
 * Parsing keeps only the fields listed here, so a new one has to be added to this schema to come
 * through. `lastLoginAt` may be null but not absent.
 */
const safeUserSummarySchema = z.object({
  id: recordIdSchema,
  username: z.string(),
  displayName: z.string(),
  isActive: z.boolean(),
  roles: z.array(z.object({ id: recordIdSchema, key: z.string(), name: z.string(), isSystem: z.boolean() })),
  createdAt: isoDateTimeSchema,
  updatedAt: isoDateTimeSchema,
  lastLoginAt: isoDateTimeSchema.nullable(),
})
export type SafeUserSummary = z.infer<typeof safeUserSummarySchema>

const userListResultSchema = countedPageOf(safeUserSummarySchema)
export type UserListResult = z.infer<typeof userListResultSchema>

const permissionDefinitionSchema = z.object({
  key: permissionKeySchema,
  description: z.string(),
  group: z.string(),
})
export type PermissionDefinition = z.infer<typeof permissionDefinitionSchema>

/**
 * Creating the first user is the one call closed to browsers. Status, login, restore, logout and
 * `authMe` are public; all the others need a signed-in browser. `authRestore` and `authMe` may
 * answer null, so a caller has to handle that as a result. A role has a call to disable it but
 * none to enable it: `isActive` in `rolesUpdate` covers that.
 */
export const accessChannels = defineChannels({
  authBootstrapStatus: {
    channel: 'auth:bootstrap:status',
    api: 'auth.getBootstrapStatus',
    does: 'reads',
    browsers: 'public',
    result: bootstrapStatusSchema,
  },
  authBootstrapCreate: {
    channel: 'auth:bootstrap:create',
    api: 'auth.bootstrap',
    does: 'writes',
    browsers: 'closed',
    request: bootstrapInputSchema,
    result: authenticatedUserSchema,
  },
  authLogin: {
    channel: 'auth:login',
    api: 'auth.login',
    does: 'writes',
    browsers: 'public',
    mayRepeat: true,
    request: loginInputSchema,
    result: authenticatedUserSchema,
  },
  authRestore: {
    channel: 'auth:restore',
    api: 'auth.restore',
    does: 'writes',
    browsers: 'public',
    mayRepeat: true,
    isQuiet: true,
    result: authenticatedUserSchema.nullable(),
  },
  authLogout: {
    channel: 'auth:logout',
    api: 'auth.logout',
    does: 'writes',
    browsers: 'public',
    mayRepeat: true,
    answer: 'nothing',
  },
  authMe: {
    channel: 'auth:me',
    api: 'auth.me',
    does: 'reads',
    browsers: 'public',
    isQuiet: true,
    result: authenticatedUserSchema.nullable(),
  },
  usersList: {
    channel: 'users:list',
    api: 'users.list',
    does: 'reads',
    browsers: 'signed in',
    request: userListQuerySchema,
    result: userListResultSchema,
  },
  usersCreate: {
    channel: 'users:create',
    api: 'users.create',
    does: 'writes',
    browsers: 'signed in',
    request: createUserInputSchema,
    result: safeUserSummarySchema,
  },
  usersUpdate: {
    channel: 'users:update',
    api: 'users.update',
    does: 'writes',
    browsers: 'signed in',
    request: updateUserInputSchema,
    result: safeUserSummarySchema,
  },
  usersDisable: {
    channel: 'users:disable',
    api: 'users.disable',
    does: 'writes',
    browsers: 'signed in',
    request: recordIdSchema,
    result: safeUserSummarySchema,
  },
  usersEnable: {
    channel: 'users:enable',
    api: 'users.enable',
    does: 'writes',
    browsers: 'signed in',
    request: recordIdSchema,
    result: safeUserSummarySchema,
  },
  rolesList: {
    channel: 'roles:list',
    api: 'roles.list',
    does: 'reads',
    browsers: 'signed in',
    result: z.array(safeRoleSummarySchema),
  },
  rolesCreate: {
    channel: 'roles:create',
    api: 'roles.create',
    does: 'writes',
    browsers: 'signed in',
    request: createRoleInputSchema,
    result: safeRoleSummarySchema,
  },
  rolesUpdate: {
    channel: 'roles:update',
    api: 'roles.update',
    does: 'writes',
    browsers: 'signed in',
    request: updateRoleInputSchema,
    result: safeRoleSummarySchema,
  },
  rolesDisable: {
    channel: 'roles:disable',
    api: 'roles.disable',
    does: 'writes',
    browsers: 'signed in',
    request: recordIdSchema,
    requestCheckedBy: 'service',
    result: safeRoleSummarySchema,
  },
  rolesAssign: {
    channel: 'roles:assign',
    api: 'roles.assign',
    does: 'writes',
    browsers: 'signed in',
    request: assignRolesInputSchema,
    result: safeUserSummarySchema,
  },
  rolesPermissionsUpdate: {
    channel: 'roles:permissions:update',
    api: 'roles.updatePermissions',
    does: 'writes',
    browsers: 'signed in',
    request: updateRolePermissionsInputSchema,
    result: safeRoleSummarySchema,
  },
  permissionsList: {
    channel: 'permissions:list',
    api: 'permissions.list',
    does: 'reads',
    browsers: 'signed in',
    result: z.array(permissionDefinitionSchema),
  },
})
