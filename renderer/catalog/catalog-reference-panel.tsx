/*
 * Shows the category, brand and unit lists, each with a form for adding an entry if the user may
 * manage that list. The three forms share one `add` callback, which sends the request, empties the
 * form and then has the parent reload the lists. New entries therefore appear through fresh props;
 * the panel keeps no copy of the lists.
 */
import { ipcClient } from '#bridge/ipc-client.ts'
import { builtInName } from '#common/built-in-names.ts'
import type { SafeBrandSummary, SafeCategorySummary, SafeUnitSummary } from '#contract/catalog.ts'
import { Alert } from '#renderer/ui/alert.tsx'
import { useT } from '#renderer/ui/language.ts'
import { useAction } from '#renderer/ui/use-action.ts'
import { type Add, NewName, NewUnit } from './new-reference.tsx'
import { products } from './product-labels.ts'
import { ReferenceList } from './reference-list.tsx'

interface CatalogReferencePanelProps {
  /** Each list is absent when the user may not read it. */
  readonly categories?: readonly SafeCategorySummary[]
  /**
   * An absent list hides its whole section, form included; an empty one still shows the section
   * with its "none yet" text.
   */
  readonly brands?: readonly SafeBrandSummary[]
  readonly units?: readonly SafeUnitSummary[]
  /**
   * Takes effect only if `categories` is present, because the form is rendered inside that
   * section. The brand and unit flags work the same way.
   */
  readonly canManageCategories: boolean
  readonly canManageBrands: boolean
  readonly canManageUnits: boolean
  /** Reloads the lists. */
  readonly onChanged: () => Promise<void>
}

/** Lists categories, brands and units, each with a quick-add form. */
export function CatalogReferencePanel(props: CatalogReferencePanelProps) {
  const { categories, brands, units, onChanged } = props
  const t = useT()
  // One action for all three forms, so a failure in any of them appears in the single alert at the
  // top.
  const adding = useAction()
  const add: Add = (send, clear) => {
    void adding.run(async () => {
      await send()
      // Runs only once the request has succeeded: a refused name stays in the field to be
      // corrected. It comes before the reload because the entry exists by then, even if reloading
      // fails.
      clear()
      await onChanged()
    })
  }
  return (
    <div className="flex flex-col gap-5">
      {adding.error && <Alert>{adding.error.message}</Alert>}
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
    </div>
  )
}
