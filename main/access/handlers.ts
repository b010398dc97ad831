/*
 * Connects request names to the access services, with the permission that each request needs in
 * between. Rows with a permission can pass the acting user on to the service, which needs it for
 * changes; reading rows leave it out.
 */
import { type Handler, handler } from '#main/runtime/index.ts'
import type { AccessServices } from './services.ts'

/**
 * The 'auth:' rows ask for 'none', because they have to work before anybody has signed in. Rights
 * such as 'auth.login' are checked in the auth service instead.
 */
export const accessHandlers = (services: AccessServices): Handler[] => {
  const { audit, auth, authorization, bootstrap, role, user } = services
  // Enabling a user asks for 'users.disable' as well, so whoever may disable an account may also
  // bring it back.
  return [
    handler('auth:bootstrap:status', 'none', () => bootstrap.status()),
    handler('auth:bootstrap:create', 'none', input => auth.createAdministrator(input)),
    handler('auth:login', 'none', input => auth.login(input)),
    handler('auth:restore', 'none', () => auth.restore()),
    handler('auth:logout', 'none', () => auth.logout()),
    handler('auth:me', 'none', () => authorization.getAuthenticatedUser()),

    handler('users:list', 'users.read', query => user.list(query)),
    handler('users:create', 'users.create', (input, actor) => user.create(input, actor)),
    handler('users:update', 'users.update', (input, actor) => user.update(input, actor)),
    handler('users:disable', 'users.disable', (id, actor) => user.setActive(id, false, actor)),
    handler('users:enable', 'users.disable', (id, actor) => user.setActive(id, true, actor)),
    handler('roles:assign', 'roles.assign', (input, actor) => user.assignRoles(input, actor)),

    handler('roles:list', 'roles.read', () => role.list()),
    handler('roles:create', 'roles.create', (input, actor) => role.create(input, actor)),
    handler('roles:update', 'roles.update', (input, actor) => role.update(input, actor)),
    handler('roles:disable', 'roles.disable', (id, actor) => role.disable(id, actor)),
    handler('roles:permissions:update', 'permissions.assign', (input, actor) =>
      role.updatePermissions(input, actor),
    ),
    handler('permissions:list', 'permissions.read', () => role.listPermissions()),

    handler('audit:list', 'audit.read', query => audit.list(query)),
  ]
}
