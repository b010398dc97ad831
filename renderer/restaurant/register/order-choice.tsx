/*
 * Supplies the order's type, table and tag from the cart store, and draws the controls that change
 * them. The hook joins the stored choice with the requested table list; the component takes the
 * hook's result as a prop and writes new choices straight to the store, which renders both again.
 */
import { useEffect } from 'react'
import { ipcClient } from '#bridge/ipc-client.ts'
import { orderTypeSchema } from '#contract/restaurant.ts'
import { FIRST_CHOICE, registerStore } from '#renderer/sales/cart/register-store.ts'
import { lookUps } from '#renderer/sales/cart/use-look-ups.ts'
import { useRegisterStore } from '#renderer/sales/cart/use-register-store.ts'
import { ChoiceButtons } from '#renderer/ui/choice-buttons.tsx'
import { useT } from '#renderer/ui/language.ts'
import { useRequest } from '#renderer/ui/use-request.ts'
import { cafeRegister, ORDER_TYPE_LABEL } from './cafe-register-labels.ts'
import { orderTagOf } from './checkout-input.ts'
import { tablesToChoose } from './tables-to-choose.ts'
import { TouchSelect } from './touch-select.tsx'

/** Order type and table. */
export function useOrderChoice() {
  const orderType = useRegisterStore(cart => cart.orderType)
  const tableId = useRegisterStore(cart => cart.tableId)
  const tableCode = useRegisterStore(cart => cart.tableCode)
  // Returns the function as the effect's cleanup, so it runs when the screen unmounts and not when
  // it mounts.
  useEffect(() => forgetIdleChoice, [])
  const { value: listed } = useRequest(() => ipcClient.tables.list(), [])
  // The list is undefined until the request answers, so the stored id and code are passed along
  // with it. The tag then takes its table code from the merged result.
  const tables = tablesToChoose({ tableId, tableCode }, listed)
  const tag = orderTagOf(orderType, tables.find(({ id }) => id === tableId)?.code)
  return { orderType, tables, tableId, tag }
}

/** Away from the register, only an order that has begun keeps its type and table: with the tap, not with its answer. */
function forgetIdleChoice(): void {
  const { lines, unanswered } = registerStore.getState()
  // Resets only when all three hold: no lines, no unanswered work and no open lookup. Dropping the
  // lookup check would lose the chosen table of an order whose first item is still on its way.
  if (lines.length === 0 && !unanswered && !lookUps.isLatestOpen()) registerStore.setState(FIRST_CHOICE)
}

export function OrderChoice({ order }: { readonly order: ReturnType<typeof useOrderChoice> }) {
  const t = useT()
  // the table of an online order is the ordering site's
  const orderLabel = useRegisterStore(cart => cart.orderLabel)
  const chooseTable = (tableId: string) => {
    // The entry for no table matches nothing in the list, so its code falls back to an empty one
    // and both fields change together.
    const tableCode = order.tables.find(({ id }) => id === tableId)?.code ?? ''
    registerStore.setState({ tableId, tableCode })
  }
  // A table with code T4 and name Window reads "T4 — Window", and without a name just "T4".
  // Occupied tables stay listed but cannot be picked.
  const tables = order.tables.map(({ id, code, name, occupied }) => ({
    value: id,
    text: (name ? `${code} — ${name}` : code) + (occupied ? t(cafeRegister.occupied) : ''),
    disabled: occupied,
  }))
  return (
    // side by side in a short window, where the lines need the height
    <div className="grid gap-2 [@media(max-height:45rem)]:grid-cols-[1fr_7rem] [@media(max-height:45rem)]:text-body text-large">
      <ChoiceButtons
        label={t(cafeRegister.orderType)}
        className="h-12.5! *:px-1"
        options={orderTypeSchema.options.map(value => ({ value, text: t(ORDER_TYPE_LABEL[value]) }))}
        value={order.orderType}
        onValueChange={orderType => registerStore.setState({ orderType })}
      />
      {order.orderType === 'dine-in' && (
        <TouchSelect
          aria-label={t(cafeRegister.table)}
          className="h-12.5! gap-0"
          options={[
            { value: '', text: (!order.tableId && orderLabel) || t(cafeRegister.noTable) },
            ...tables,
          ]}
          value={order.tableId}
          onValueChange={chooseTable}
        />
      )}
    </div>
  )
}
