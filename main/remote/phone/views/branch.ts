/*
 * Reads the branch profile as the record that a phone expects, with defaults as long as no profile
 * is stored.
 */
import { findRow, type Reader } from '#main/runtime/index.ts'
import { branchProfiles, ONLY_ROW } from '#main/settings/tables.ts'
import type { PosSyncBranch } from '../shop-views.ts'

const NOT_SET_UP = { id: ONLY_ROW, name: 'Main Branch', code: 'MAIN', templateLayout: 'retail' } as const

/** The one branch of this database. */
export function fetchBranch(db: Reader): PosSyncBranch {
  // Picks the fields by name, so that other columns of the profile don't reach the phone.
  const { id, name, code, templateLayout } = findRow(db, branchProfiles, ONLY_ROW) ?? NOT_SET_UP
  return { id, name, code, templateLayout, isCurrent: true }
}
