/*
 * Lets the user choose the cost center that the books fall back on, or none. The current choice is
 * read from the status and the list from the books. A new choice goes out through books.change,
 * and nothing is kept in local state.
 */
import { ipcClient } from '#bridge/ipc-client.ts'
import type { AccountingStatus } from '#contract/accounting-results.ts'
import { Field } from '#renderer/ui/field.tsx'
import { useT } from '#renderer/ui/language.ts'
import { Select } from '#renderer/ui/select.tsx'
import { accounting } from '../accounting-labels.ts'
import type { Books } from '../books.ts'
import { centerText } from '../names.ts'

interface DefaultCenterProps {
  readonly status: AccountingStatus
  readonly books: Books
}

/**
 * An inactive center is listed only while it is the current default, and then disabled: the select
 * can still show it, but it cannot be picked anew. The option without a center stands for null, so
 * a null default is mapped to that option's value, and `id || null` maps it back before sending.
 */
export function DefaultCenter({ status, books }: DefaultCenterProps) {
  const t = useT()
  return (
    <section>
      <Field label={t(accounting.defaultCenter)} hint={t(accounting.defaultCenterHint)}>
        {control => (
          <Select
            {...control}
            options={[
              { value: '', text: t(accounting.noCenter) },
              ...books.centers
                .filter(({ id, isActive }) => isActive || id === status.defaultCostCenterId)
                .map(center => ({
                  value: center.id,
                  text: centerText(center),
                  disabled: !center.isActive,
                })),
            ]}
            value={status.defaultCostCenterId ?? ''}
            onValueChange={id =>
              books.change(() => ipcClient.accounting.setDefaultCostCenter({ id: id || null }))
            }
          />
        )}
      </Field>
    </section>
  )
}
