/*
 * Shows the filters, the user table and the pager for a directory that is passed in. It keeps no
 * state of its own: typing, choosing a status and turning pages call back into the directory,
 * which loads again and hands the result down through `request`. The row actions go on to
 * `UserTable` untouched.
 */
import { Shield } from 'lucide-react'
import type { SafeUserSummary } from '#contract/access.ts'
import { Alert } from '#renderer/ui/alert.tsx'
import { Badge } from '#renderer/ui/badge.tsx'
import { bringIntoView } from '#renderer/ui/bring-into-view.ts'
import { common } from '#renderer/ui/common-labels.ts'
import { EmptyState } from '#renderer/ui/empty-state.tsx'
import { fill, useT } from '#renderer/ui/language.ts'
import { Loaded } from '#renderer/ui/loaded.tsx'
import { Card, Toolbar } from '#renderer/ui/page.tsx'
import { NO_PAGE, Pager } from '#renderer/ui/pager.tsx'
import { SearchField } from '#renderer/ui/search-field.tsx'
import { Select } from '#renderer/ui/select.tsx'
import type { UserDirectory } from './use-user-directory.ts'
import { UserTable } from './user-table.tsx'
import { users } from './users-labels.ts'

interface UserListProps {
  readonly directory: UserDirectory
  readonly currentUserId: string
  readonly onEdit: (user: SafeUserSummary) => void
  readonly onAssignRoles: (user: SafeUserSummary) => void
  /**
   * A failure is shown here only if the call runs through `directory.toggling`.
   */
  readonly onToggleActive: (user: SafeUserSummary) => void
}

/** The user table with its filters and pager. */
export function UserList({ directory, ...table }: UserListProps) {
  const t = useT()
  const { request, filter, narrow, page, setPage, toggling } = directory
  // Until a list has arrived, `NO_PAGE` supplies the figures for the badge and the pager. `page`
  // is the page asked for, `shownPage` the one the held list belongs to: after going from 1 to 2,
  // the pager's text names 1 for as long as the old list is held.
  const { total, pageSize, page: shownPage } = request.value?.list ?? NO_PAGE
  // One alert serves both, and a failed toggle comes before a load error. Each load clears the
  // toggle's error as it starts, so an old one can't cover up what that load reports.
  const error = toggling.error?.message ?? request.error
  // The pager stands outside `Loaded`, so it doesn't depend on a list being there, and an empty
  // list gets a title and a hint in place of a bare table.
  return (
    <>
      <Toolbar>
        <SearchField
          label={t(users.searchUsers)}
          value={filter.search}
          onValueChange={search => narrow({ search })}
        />
        <Select
          aria-label={t(common.status)}
          options={[
            { value: 'all', text: t(users.allStatuses) },
            { value: 'active', text: t(common.active) },
            { value: 'disabled', text: t(common.disabled) },
          ]}
          value={filter.status}
          onValueChange={status => narrow({ status })}
        />
        <Badge>
          <Shield />
          {fill(t(users.usersCount), { count: total })}
        </Badge>
      </Toolbar>
      {error && (
        <div ref={bringIntoView} className="scroll-mt-6">
          <Alert>{error}</Alert>
        </div>
      )}
      <Card>
        <Loaded
          request={request}
          label={t(users.loadingUsers)}
          // reserve the window's height on first load, so that the content below doesn't visibly jump
          className={request.value ? 'min-h-56' : 'min-h-window'}
        >
          {({ list }) =>
            list.items.length > 0 ? (
              <UserTable users={list.items} {...table} />
            ) : (
              <EmptyState title={t(users.noUsers)} hint={t(users.noUsersHint)} />
            )
          }
        </Loaded>
        <Pager
          text={fill(t(users.pageTotal), { page: shownPage, total })}
          page={page}
          total={total}
          pageSize={pageSize}
          isBusy={request.isBusy}
          onPageChange={setPage}
        />
      </Card>
    </>
  )
}
