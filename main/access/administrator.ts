/** The key of the role that may do everything. */
export const ADMINISTRATOR = 'administrator'

export const isAdministrator = (user: { readonly roles: readonly { readonly key: string }[] }): boolean =>
  user.roles.some(role => role.key === ADMINISTRATOR)
