import { useState } from 'react'
import { ipcClient } from '#bridge/ipc-client.ts'
import { type OrderType, orderTypeSchema } from '#contract/restaurant.ts'
import { ChoiceButtons } from '#renderer/ui/choice-buttons.tsx'
import { useT } from '#renderer/ui/language.ts'
import { useRequest } from '#renderer/ui/use-request.ts'
import { cafeRegister, ORDER_TYPE_LABEL } from './cafe-register-labels.ts'
import { orderTagOf } from './checkout-input.ts'
import { TouchSelect } from './touch-select.tsx'

/** Order type and table. Both stay for the next order. */
export function useOrderChoice() {
  const [orderType, setOrderType] = useState<OrderType>('dine-in')
  const [tableId, setTableId] = useState('')
  const { value: allTables = [] } = useRequest(() => ipcClient.tables.list(), [])
  const tables = allTables.filter(({ isActive }) => isActive)
  const tag = orderTagOf(orderType, tables.find(({ id }) => id === tableId)?.code)
  return { orderType, setOrderType, tables, tableId, setTableId, tag }
}

export function OrderChoice({ order }: { readonly order: ReturnType<typeof useOrderChoice> }) {
  const t = useT()
  const tables = order.tables.map(({ id, code, name, occupied }) => ({
    value: id,
    text: (name ? `${code} — ${name}` : code) + (occupied ? t(cafeRegister.occupied) : ''),
    disabled: occupied,
  }))
  return (
    <>
      <ChoiceButtons
        label={t(cafeRegister.orderType)}
        className="h-12.5! text-large *:px-1"
        options={orderTypeSchema.options.map(value => ({ value, text: t(ORDER_TYPE_LABEL[value]) }))}
        value={order.orderType}
        onValueChange={order.setOrderType}
      />
      {order.orderType === 'dine-in' && (
        <TouchSelect
          aria-label={t(cafeRegister.table)}
          className="text-large"
          options={[{ value: '', text: t(cafeRegister.noTable) }, ...tables]}
          value={order.tableId}
          onValueChange={order.setTableId}
        />
      )}
    </>
  )
}
