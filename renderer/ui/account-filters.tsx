/*
 * Draws the search field and status choice for a list of accounts. It keeps no state: the caller
 * owns the filter and gets a complete new one on each change.
 */
import { common } from './common-labels.ts'
import { useT } from './language.ts'
import { Toolbar } from './page.tsx'
import { SearchField } from './search-field.tsx'
import { Select } from './select.tsx'

/**
 * Each value is also the key of its text in `common`, so a new status needs a label of that name
 * there.
 */
const STATUSES = ['all', 'active', 'disabled'] as const

interface AccountFilter {
  readonly search: string
  readonly status: (typeof STATUSES)[number]
}

/**
 * Can be shared as a starting value, since changes are made on a copy.
 */
export const ACTIVE_ACCOUNTS: AccountFilter = { search: '', status: 'active' }

interface AccountFiltersProps {
  readonly searchLabel: string
  readonly filter: AccountFilter
  /**
   * The copy keeps the other field, so typing a search doesn't reset the status.
   */
  readonly onChange: (filter: AccountFilter) => void
}

/** Search and status, above the list of customers or suppliers. */
export function AccountFilters({ searchLabel, filter, onChange }: AccountFiltersProps) {
  const t = useT()
  return (
    <Toolbar>
      <SearchField
        label={searchLabel}
        value={filter.search}
        onValueChange={search => onChange({ ...filter, search })}
      />
      <Select
        aria-label={t(common.status)}
        options={STATUSES.map(value => ({ value, text: t(common[value]) }))}
        value={filter.status}
        onValueChange={status => onChange({ ...filter, status })}
      />
    </Toolbar>
  )
}
