import { z } from 'zod'
import { defineChannels } from './channel.ts'
import { recordIdSchema } from './building-blocks.ts'

export const accessChannels = defineChannels({
  authBootstrapStatus: {
    channel: 'auth:bootstrap:status',
    api: 'auth.getBootstrapStatus',
    result: bootstrapStatusSchema,
  },
  authBootstrapCreate: {
    channel: 'auth:bootstrap:create',
    api: 'auth.bootstrap',
    request: bootstrapInputSchema,
    result: authenticatedUserSchema,
  },
  authLogin: {
    channel: 'auth:login',
    api: 'auth.login',
    request: loginInputSchema,
    result: authenticatedUserSchema,
  },
  authRestore: { channel: 'auth:restore', api: 'auth.restore', result: authenticatedUserSchema.nullable() },
  authLogout: { channel: 'auth:logout', api: 'auth.logout', answer: 'nothing' },
  authMe: { channel: 'auth:me', api: 'auth.me', result: authenticatedUserSchema.nullable() },
  usersList: {
    channel: 'users:list',
    api: 'users.list',
    request: userListQuerySchema,
    result: userListResultSchema,
  },
  usersCreate: {
    channel: 'users:create',
    api: 'users.create',
    request: createUserInputSchema,
    result: safeUserSummarySchema,
  },
  usersUpdate: {
    channel: 'users:update',
    api: 'users.update',
    request: updateUserInputSchema,
    result: safeUserSummarySchema,
  },
  usersDisable: {
    channel: 'users:disable',
    api: 'users.disable',
    request: recordIdSchema,
    result: safeUserSummarySchema,
  },
  usersEnable: {
    channel: 'users:enable',
    api: 'users.enable',
    request: recordIdSchema,
    result: safeUserSummarySchema,
  },
  rolesList: { channel: 'roles:list', api: 'roles.list', result: z.array(safeRoleSummarySchema) },
  rolesCreate: {
    channel: 'roles:create',
    api: 'roles.create',
    request: createRoleInputSchema,
    result: safeRoleSummarySchema,
  },
  rolesUpdate: {
    channel: 'roles:update',
    api: 'roles.update',
    request: updateRoleInputSchema,
    result: safeRoleSummarySchema,
  },
  rolesDisable: {
    channel: 'roles:disable',
    api: 'roles.disable',
    request: recordIdSchema,
    requestCheckedBy: 'service',
    result: safeRoleSummarySchema,
  },
  rolesAssign: {
    channel: 'roles:assign',
    api: 'roles.assign',
    request: assignRolesInputSchema,
    result: safeUserSummarySchema,
  },
  rolesPermissionsUpdate: {
    channel: 'roles:permissions:update',
    api: 'roles.updatePermissions',
    request: updateRolePermissionsInputSchema,
    result: safeRoleSummarySchema,
  },
  permissionsList: {
    channel: 'permissions:list',
    api: 'permissions.list',
    result: z.array(permissionDefinitionSchema),
  },
  auditList: {
    channel: 'audit:list',
    api: 'audit.list',
    request: auditListQuerySchema,
    result: auditListResultSchema,
  },
})
