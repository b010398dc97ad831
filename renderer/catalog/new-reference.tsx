/*
 * Small forms for adding a category, brand or unit. Each keeps only its typed text and hands `add`
 * two functions: one that sends the request and one that empties the fields. The caller decides
 * when each runs, and so also handles errors and reloading, which keeps the forms free of both.
 */
import { useState } from 'react'
import { ipcClient } from '#bridge/ipc-client.ts'
import { Button } from '#renderer/ui/button.tsx'
import { common } from '#renderer/ui/common-labels.ts'
import { Input } from '#renderer/ui/input.tsx'
import { useT } from '#renderer/ui/language.ts'
import { products } from './product-labels.ts'

/** Sends a create request, and clears the fields on success. */
export type Add = (send: () => Promise<unknown>, clear: () => void) => void

interface NewNameProps {
  readonly label: string
  /**
   * The form differs between categories and brands only in this request and the label.
   */
  readonly create: (input: { name: string }) => Promise<unknown>
  readonly add: Add
}

export function NewName({ label, create, add }: NewNameProps) {
  const t = useT()
  const [name, setName] = useState('')
  return (
    <form
      aria-label={label}
      className="flex gap-2"
      onSubmit={event => {
        // Without this the browser would submit the form itself and reload the page.
        event.preventDefault()
        // Both are passed as functions, so nothing is sent or cleared until `add` calls them.
        add(
          () => create({ name }),
          () => setName(''),
        )
      }}
    >
      <Input
        aria-label={label}
        placeholder={label}
        value={name}
        onChange={event => setName(event.target.value)}
      />
      <Button type="submit">{t(common.add)}</Button>
    </form>
  )
}

/**
 * Serves as both the initial and the cleared value. It can be shared because edits copy the unit
 * instead of changing it.
 */
const NO_UNIT = { name: '', symbol: '' }

export function NewUnit({ add }: { readonly add: Add }) {
  const t = useT()
  // Name and symbol are one object, the same shape the create request takes, so each field's edit
  // has to spread the other along.
  const [unit, setUnit] = useState(NO_UNIT)
  return (
    <form
      aria-label={t(products.units)}
      className="flex gap-2"
      onSubmit={event => {
        event.preventDefault()
        add(
          () => ipcClient.units.create(unit),
          () => setUnit(NO_UNIT),
        )
      }}
    >
      <Input
        aria-label={t(products.unitName)}
        placeholder={t(products.unitName)}
        value={unit.name}
        onChange={event => setUnit({ ...unit, name: event.target.value })}
      />
      <Input
        aria-label={t(products.unitSymbol)}
        placeholder={t(products.unitSymbol)}
        className="max-w-19"
        value={unit.symbol}
        onChange={event => setUnit({ ...unit, symbol: event.target.value })}
      />
      <Button type="submit">{t(common.add)}</Button>
    </form>
  )
}
