/*
 * Reads and changes the one row that describes the branch. Both ways end in summaryOf, which
 * decides whether the branch counts as configured and narrows stored values to those the contract
 * knows. A change and its audit entry share a transaction, so neither is kept without the other.
 */
import type { AuthenticatedUser } from '#contract/access.ts'
import type { BranchProfileSummary, UpdateBranchProfileInput } from '#contract/settings.ts'
import { recordChange } from '#main/access/index.ts'
import { type Db, findRow, type WholeAnswer } from '#main/runtime/index.ts'
import { branchProfiles, ONLY_ROW } from './tables.ts'

const NO_CODE = '—'
/**
 * Shown while the row is missing; its dash as the code is what makes summaryOf report it as not
 * configured.
 */
const UNCONFIGURED: Omit<BranchProfileSummary, 'configured'> = {
  name: 'Unconfigured',
  code: NO_CODE,
  address: null,
  phone: null,
  email: null,
  templateLayout: 'cafe',
  returnPolicy: null,
  serviceChargePolicy: 'before_tax',
}

export class BranchService {
  readonly #db: Db

  constructor(db: Db) {
    this.#db = db
  }

  getBranch(): BranchProfileSummary {
    return summaryOf(findRow(this.#db, branchProfiles, ONLY_ROW))
  }

  updateBranch(input: UpdateBranchProfileInput, actor: AuthenticatedUser): BranchProfileSummary {
    const { address, phone, email, returnPolicy } = input
    // Contacts that are left out become null and are cleared. A return policy that is left out
    // stays undefined, which Drizzle skips in an update, so the stored one survives.
    const change = {
      ...input,
      code: input.code.toUpperCase(),
      address: address || null,
      phone: phone || null,
      email: email || null,
      returnPolicy: returnPolicy === '' ? null : returnPolicy,
    }
    return this.#db.transaction(tx => {
      const branch = tx
        .insert(branchProfiles)
        .values({ id: ONLY_ROW, ...change })
        .onConflictDoUpdate({ target: branchProfiles.id, set: change })
        .returning()
        .get()
      recordChange(tx, {
        actor,
        action: 'settings.branch.update',
        entity: 'BranchProfile',
        entityId: branch.id,
        newValue: { name: branch.name, code: branch.code },
      })
      return summaryOf(branch)
    })
  }
}

const summaryOf = (branch = UNCONFIGURED): WholeAnswer<BranchProfileSummary> => {
  // The trimmed values serve the check alone; the answer carries name and code as they are stored.
  const [name, code] = [branch.name.trim(), branch.code.trim()]
  return {
    ...branch,
    configured: name !== '' && code !== '' && code !== NO_CODE,
    // whatever else an older database may hold
    templateLayout: branch.templateLayout === 'retail' ? 'retail' : 'cafe',
    serviceChargePolicy: branch.serviceChargePolicy === 'after_tax' ? 'after_tax' : 'before_tax',
  }
}
