/*
 * Holds the two branches of the demo, one a café and one retail, the first being the current one.
 */
import type { PosSyncBranch } from '../shop-views.ts'

interface DemoBranch extends PosSyncBranch {
  readonly nameAr: string
}

/**
 * Typed as a pair, so that both places can be read without a check for undefined.
 */
export const DEMO_BRANCHES: readonly [DemoBranch, DemoBranch] = [
  {
    id: 'branch-main',
    name: 'Café and grocery, Palm Street',
    nameAr: 'مقهى وبقالة شارع النخيل',
    code: 'PALM',
    templateLayout: 'cafe',
    isCurrent: true,
  },
  {
    id: 'branch-school',
    name: 'Grocery, School Street',
    nameAr: 'بقالة شارع المدرسة',
    code: 'SCHOOL',
    templateLayout: 'retail',
    isCurrent: false,
  },
]
