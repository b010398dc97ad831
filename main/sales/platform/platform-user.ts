import { randomBytes } from 'node:crypto'
import { ONLINE_PLATFORM_USERNAME } from '#common/online-platform-user.ts'
import type { AuthenticatedUser } from '#contract/access.ts'
import { AuthDomainError } from '#contract/domain-error.ts'
import { orderMessages } from '#contract/messages/order-messages.ts'
import { PERMISSION_KEYS } from '#contract/permissions.ts'
import { hashPassword, recordChange, UserRepository } from '#main/access/index.ts'
import type { Db } from '#main/runtime/index.ts'

const DISPLAY_NAME = 'مبيعات المنصة (أونلاين)'

/** Online ordering tells the shop what to do about it. */
export class PlatformUserDisabled extends AuthDomainError {
  constructor() {
    super('AUTH_FORBIDDEN', orderMessages.platformUserDisabled)
  }
}

/** The account in whose name the platform's sales are recorded, made when it is first needed. */
export async function platformActor(db: Db): Promise<AuthenticatedUser> {
  const users = new UserRepository(db)
  const user = users.findByUsername(ONLINE_PLATFORM_USERNAME) ?? (await createPlatformUser(db, users))
  if (!user.isActive) throw new PlatformUserDisabled()
  const { id, username, displayName } = user
  return { id, username, displayName, roles: [], permissions: [...PERMISSION_KEYS] }
}

/** Nobody knows the password, and without a role the account may do nothing on a screen. */
async function createPlatformUser(db: Db, users: UserRepository) {
  const passwordHash = await hashPassword(randomBytes(32).toString('hex'))
  const username = ONLINE_PLATFORM_USERNAME
  return db.transaction(tx => {
    // another order may have been faster
    const existing = users.findByUsername(username)
    if (existing) return existing
    const user = users.create(tx, { username, displayName: DISPLAY_NAME, passwordHash })
    recordChange(tx, {
      actor: null,
      action: 'user.platform-create',
      entity: 'User',
      entityId: user.id,
      newValue: { username, purpose: 'online platform sales' },
    })
    return user
  })
}
