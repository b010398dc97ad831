import { hashPassword, RoleRepository, UserRepository } from '#main/access/index.ts'
import { type Db, mustExist } from '#main/runtime/index.ts'

/** The password of every test user. */
export const PASSWORD = 'open sesame'
let passwordHash: Promise<string> | undefined // hashing takes longer than most tests

/** User names, each with the key of the role; null for none. */
export type Staff = Readonly<Record<string, string | null>>

export async function employ(db: Db, staff: Staff): Promise<void> {
  passwordHash ??= hashPassword(PASSWORD)
  const account = { passwordHash: await passwordHash }
  const users = new UserRepository(db)
  const roles = new RoleRepository(db)
  db.transaction(tx => {
    for (const [username, role] of Object.entries(staff)) {
      const user = users.create(tx, { ...account, username, displayName: username })
      if (role) users.replaceRoles(tx, user.id, [mustExist(roles.findByKey(role)).id], null)
    }
  })
}
