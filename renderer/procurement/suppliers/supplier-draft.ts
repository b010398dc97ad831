import type { ProcurementAttachmentInput } from '#contract/procurement-attachments.ts'
import {
  type CreateSupplierInput,
  emptySupplierProfile,
  type SafeSupplierSummary,
  type SupplierProfile,
} from '#contract/suppliers.ts'
import { changedFields } from '#renderer/ui/changed-fields.ts'

/** The supplier form's entries, as typed. */
export interface SupplierDraft {
  readonly name: string
  readonly phone: string
  readonly email: string
  readonly profile: SupplierProfile
  readonly productIds: string[]
  /** New files only: the service adds them to the stored ones. */
  readonly attachments: ProcurementAttachmentInput[]
}

/** Empty without a supplier. */
export const draftOf = (supplier?: SafeSupplierSummary): SupplierDraft => ({
  name: supplier?.name ?? '',
  phone: supplier?.phone ?? '',
  email: supplier?.email ?? '',
  profile: supplier?.profile ?? emptySupplierProfile(),
  productIds: supplier?.productIds ?? [],
  attachments: [],
})

/** What the user has changed since the form opened, over the supplier as it is stored by now. */
export function draftOver(
  opened: SafeSupplierSummary,
  sent: readonly SupplierDraft[],
  entered: SupplierDraft,
  stored: SafeSupplierSummary,
): SupplierDraft {
  const [before, now] = [draftOf(opened), draftOf(stored)]
  const sentProfiles = sent.map(({ profile }) => profile)
  const profile = { ...now.profile, ...changedFields(before.profile, sentProfiles, entered.profile) }
  return { ...now, ...changedFields(before, sent, entered), profile }
}

export const inputOf = (draft: SupplierDraft): CreateSupplierInput => ({
  ...draft,
  phone: draft.phone.trim() || null,
  email: draft.email.trim() || null,
})
