/*
 * Lets a signed-in user replace their own password after proving the current one. Checking and
 * hashing are asynchronous and come first; the short transaction then stores the new hash, ends
 * the sessions and records the change together.
 */
import type { AuthenticatedUser } from '#contract/access.ts'
import { AuthDomainError, notFound } from '#contract/domain-error.ts'
import { accessMessages } from '#contract/messages/access-messages.ts'
import type { ChangeOwnPasswordInput, ChangePasswordResult } from '#contract/settings.ts'
import {
  hashPassword,
  recordChange,
  SessionRepository,
  UserRepository,
  verifyPassword,
} from '#main/access/index.ts'
import type { Db } from '#main/runtime/index.ts'

export class OwnPasswordService {
  readonly #db: Db
  readonly #users: UserRepository
  readonly #sessions: SessionRepository

  constructor(db: Db) {
    this.#db = db
    this.#users = new UserRepository(db)
    this.#sessions = new SessionRepository(db)
  }

  /** Ends every session of the user, this one included. */
  async changeOwnPassword(
    input: ChangeOwnPasswordInput,
    actor: AuthenticatedUser,
  ): Promise<ChangePasswordResult> {
    // Kept for the comparison in the transaction, which has to be with the very hash that was
    // verified.
    const verifiedHash = this.#passwordHashOf(actor)
    if (!(await verifyPassword(input.currentPassword, verifiedHash))) throw wrongPassword()
    const passwordHash = await hashPassword(input.newPassword)
    // If two requests both verified hash A and the first has stored B, the second reads B here,
    // finds that it isn't A and is refused, instead of overwriting the newer password.
    this.#db.transaction(tx => {
      // another request may have set a new one meanwhile
      if (this.#passwordHashOf(actor) !== verifiedHash) throw wrongPassword()
      this.#users.update(tx, actor.id, { passwordHash, passwordAlgorithm: 'scrypt-v1' })
      this.#sessions.revokeForUser(tx, actor.id)
      recordChange(tx, {
        actor,
        action: 'user.password.change',
        entity: 'User',
        entityId: actor.id,
        newValue: { selfService: true },
      })
    })
    return { ok: true }
  }

  /**
   * Reads the row afresh at each call, which is what makes the second comparison meaningful.
   */
  #passwordHashOf({ id }: AuthenticatedUser): string {
    const user = this.#users.findById(id)
    if (!user) throw notFound(accessMessages.ownUserMissing)
    return user.passwordHash
  }
}

const wrongPassword = () =>
  new AuthDomainError('AUTH_INVALID_CREDENTIALS', accessMessages.wrongPassword, { field: 'password' })
