import { memo, useState } from 'react'
import { ipcClient } from '#bridge/ipc-client.ts'
import type { SafeBrandSummary, SafeCategorySummary, SafeUnitSummary } from '#contract/catalog.ts'
import { builtInName } from '#renderer/access/built-in-names.ts'
import { common } from '#renderer/shell/common-labels.ts'
import { useT } from '#renderer/shell/language.ts'
import { Alert } from '#renderer/ui/alert.tsx'
import { Button } from '#renderer/ui/button.tsx'
import { Input } from '#renderer/ui/input.tsx'
import { Card, PageHeader } from '#renderer/ui/page.tsx'
import { useAction } from '#renderer/ui/use-action.ts'
import { products } from './product-labels.ts'
import { ReferenceList } from './reference-list.tsx'

interface CatalogReferencePanelProps {
  /** Each list is absent when the user may not read it. */
  readonly categories?: readonly SafeCategorySummary[]
  readonly brands?: readonly SafeBrandSummary[]
  readonly units?: readonly SafeUnitSummary[]
  readonly canManageCategories: boolean
  readonly canManageBrands: boolean
  readonly canManageUnits: boolean
  /** Loads the lists again. */
  readonly onChanged: () => Promise<void>
}

/** What products refer to, and a quick way to add to it. */
export const CatalogReferencePanel = memo(function CatalogReferencePanel(props: CatalogReferencePanelProps) {
  const { categories, brands, units, onChanged } = props
  const t = useT()
  const adding = useAction()
  const add: Add = (send, clear) => {
    if (adding.isBusy) return
    adding.run(async () => {
      await send()
      clear()
      await onChanged()
    })
  }
  if (!categories && !brands && !units) return null
  return (
    <div className="flex flex-col gap-5">
      <PageHeader isSection title={t(products.catalogReferences)} />
      {adding.error && <Alert>{adding.error.message}</Alert>}
      <Card className="grid auto-cols-fr grid-flow-col divide-x">
        {categories && (
          <ReferenceList
            title={t(products.categories)}
            names={categories.map(({ name }) => name)}
            none={t(products.noCategoriesYet)}
          >
            {props.canManageCategories && (
              <NewName label={t(products.newCategory)} create={ipcClient.categories.create} add={add} />
            )}
          </ReferenceList>
        )}
        {brands && (
          <ReferenceList
            title={t(products.brands)}
            names={brands.map(({ name }) => name)}
            none={t(products.noBrandsYet)}
          >
            {props.canManageBrands && (
              <NewName label={t(products.newBrand)} create={ipcClient.brands.create} add={add} />
            )}
          </ReferenceList>
        )}
        {units && (
          <ReferenceList
            title={t(products.units)}
            names={units.map(({ name, symbol }) => `${builtInName(name, t)} (${symbol})`)}
            none={t(products.noUnitsYet)}
          >
            {props.canManageUnits && <NewUnit add={add} />}
          </ReferenceList>
        )}
      </Card>
    </div>
  )
})

/** Sends a new record; when it is made, the fields are cleared. */
type Add = (send: () => Promise<unknown>, clear: () => void) => void

interface NewNameProps {
  readonly label: string
  readonly create: (input: { name: string }) => Promise<unknown>
  readonly add: Add
}

function NewName({ label, create, add }: NewNameProps) {
  const t = useT()
  const [name, setName] = useState('')
  return (
    <div className="flex gap-2">
      <Input
        aria-label={label}
        placeholder={label}
        value={name}
        onChange={event => setName(event.target.value)}
      />
      <Button
        onClick={() =>
          add(
            () => create({ name }),
            () => setName(''),
          )
        }
      >
        {t(common.add)}
      </Button>
    </div>
  )
}

function NewUnit({ add }: { readonly add: Add }) {
  const t = useT()
  const [unit, setUnit] = useState(NO_UNIT)
  return (
    <div className="flex gap-2">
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
      <Button
        onClick={() =>
          add(
            () => ipcClient.units.create(unit),
            () => setUnit(NO_UNIT),
          )
        }
      >
        {t(common.add)}
      </Button>
    </div>
  )
}

const NO_UNIT = { name: '', symbol: '' }
