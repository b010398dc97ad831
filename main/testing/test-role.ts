import type { PermissionKey } from '#contract/permissions.ts'
import type { testClient } from './test-client.ts'
import { PASSWORD } from './test-staff.ts'

/** An administrator employs a clerk who has only this permission, and the clerk signs in. */
export async function signInWith(
  { request, signIn }: ReturnType<typeof testClient>,
  permission: PermissionKey,
): Promise<void> {
  const role = await request('roles:create', { key: 'clerk', name: 'Clerk', description: 'Does one thing' })
  await request('roles:permissions:update', { roleId: role.id, permissionKeys: ['auth.login', permission] })
  const clerk = { username: 'clerk', displayName: 'Clerk', password: PASSWORD }
  await request('users:create', { ...clerk, roleIds: [role.id] })
  await signIn('clerk')
}
