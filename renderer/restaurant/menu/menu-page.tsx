/*
 * Shows one of three tabs under a common header and hands each the part of the menu state that it
 * needs. `useMenu` is called above the tabs, while a panel is unmounted when its tab is left and
 * starts afresh on return. A change in the options tab reloads the items here.
 */
import { useState } from 'react'
import type { AuthenticatedUser } from '#contract/access.ts'
import { ChoiceButtons } from '#renderer/ui/choice-buttons.tsx'
import { useT } from '#renderer/ui/language.ts'
import { Page, PageHeader } from '#renderer/ui/page.tsx'
import { MenuOptionsPanel } from '../options/menu-options-panel.tsx'
import { SuppliesPanel } from '../supplies/supplies-panel.tsx'
import { ItemsTab } from './items-tab.tsx'
import { menu as labels } from './menu-labels.ts'
import { useMenu } from './use-menu.ts'

/**
 * Each value is both the tab's state and its key in `labels`. A new tab needs a text of the same
 * name there and a branch in the JSX below, without which it shows only the header.
 */
const TABS = ['items', 'supplies', 'options'] as const

interface MenuPageProps {
  readonly actor: AuthenticatedUser
}

/** Where a café keeps its menu items, its supplies and its option groups. */
export function MenuPage({ actor }: MenuPageProps) {
  const t = useT()
  const [tab, setTab] = useState<(typeof TABS)[number]>('items')
  const menu = useMenu(actor)
  return (
    <Page>
      <PageHeader overline={t(labels.restaurant)} title={t(labels.title)}>
        <ChoiceButtons
          label={t(labels.sections)}
          className="min-h-12.5"
          options={TABS.map(value => ({ value, text: t(labels[value]) }))}
          value={tab}
          onValueChange={setTab}
        />
      </PageHeader>
      {tab === 'items' && <ItemsTab menu={menu} />}
      {tab === 'supplies' && (
        <SuppliesPanel
          units={menu.units}
          canCreate={menu.may('products.create')}
          canUpdate={menu.may('products.update')}
        />
      )}
      {tab === 'options' && <MenuOptionsPanel actor={actor} onChanged={menu.items.reload} />}
    </Page>
  )
}
