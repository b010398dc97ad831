/*
 * Builds the table column with the action buttons for a customer or supplier row. A button changes
 * nothing itself: it reports its action and the row to `onOpen`, and the caller does the rest.
 */
import { Eye, Pencil, UserCheck, UserX, Wallet } from 'lucide-react'
import type { ReactNode } from 'react'
import { common } from './common-labels.ts'
import { IconButton } from './icon-button.tsx'
import type { Label } from './language.ts'
import type { Column } from './record-table.tsx'

/** A customer or a supplier. */
interface Account {
  readonly name: string
  /**
   * Payment is offered only above zero, so a settled or negative balance has no pay button.
   */
  readonly balance: number
  readonly isActive: boolean
}

/**
 * `toggle` stands for both disabling and enabling; the receiver has to look at `isActive` to tell
 * which.
 */
export type AccountAction = 'view' | 'edit' | 'pay' | 'toggle'

/**
 * A missing right removes its button. Viewing needs none of these.
 */
export interface AccountRights {
  readonly canUpdate: boolean
  readonly canPay: boolean
  readonly canDisable: boolean
}

/** The buttons of a row in the list of customers or suppliers. */
export const accountActionColumn = <Row extends Account>(
  t: (label: Label) => string,
  labels: Record<'view' | 'edit' | 'pay' | 'disable' | 'enable', Label>,
  { canUpdate, canPay, canDisable }: AccountRights,
  onOpen: (action: AccountAction, account: Row) => void,
): Column<Row> => ({
  title: t(common.actions),
  kind: 'actions',
  width: 164,
  cell(account) {
    // The account's name makes the label unique, as in "View Corner Shop", so that screen reader
    // users can tell the rows apart; the hint stays short.
    const button = (action: AccountAction, label: Label, icon: ReactNode) => (
      <IconButton
        label={`${t(label)} ${account.name}`}
        hint={t(label)}
        onClick={() => onOpen(action, account)}
      >
        {icon}
      </IconButton>
    )
    // With all rights, an active account owing 50 gets pay, view, edit and disable; at 0 it gets
    // the last three, in the same places.
    return (
      <div className="flex justify-end">
        {/* first, so that the buttons that every row has stay in line */}
        {canPay && account.balance > 0 && button('pay', labels.pay, <Wallet />)}
        {button('view', labels.view, <Eye />)}
        {canUpdate && button('edit', labels.edit, <Pencil />)}
        {canDisable &&
          (account.isActive
            ? button('toggle', labels.disable, <UserX />)
            : button('toggle', labels.enable, <UserCheck />))}
      </div>
    )
  },
})
