/*
 * Shows the active tables of the restaurant, narrowed by area, and lets a user with the right
 * permission add areas and tables. One request loads both lists, and everything drawn is derived
 * from its value on each render. The page owns the chosen area and which dialog is open; the
 * dialogs own what is typed. A save closes the dialog and loads the floor again, which is how the
 * new entry appears.
 */
import { Armchair, Plus } from 'lucide-react'
import { useState } from 'react'
import { ipcClient } from '#bridge/ipc-client.ts'
import type { AuthenticatedUser } from '#contract/access.ts'
import { usePermissions } from '#renderer/access/use-permissions.ts'
import { Alert } from '#renderer/ui/alert.tsx'
import { Button } from '#renderer/ui/button.tsx'
import { common } from '#renderer/ui/common-labels.ts'
import { EmptyState } from '#renderer/ui/empty-state.tsx'
import { useT } from '#renderer/ui/language.ts'
import { Loaded } from '#renderer/ui/loaded.tsx'
import { Page, PageHeader } from '#renderer/ui/page.tsx'
import { useRequest } from '#renderer/ui/use-request.ts'
import { CategoryButtons } from '../category-buttons.tsx'
import { NewAreaDialog } from './new-area-dialog.tsx'
import { NewTableDialog } from './new-table-dialog.tsx'
import { TableCard } from './table-card.tsx'
import { tableLabels } from './table-labels.ts'

/**
 * Asks for both lists at once and waits for both; if either fails, the whole load fails. Inactive
 * areas and tables are dropped here, so nothing further down needs to check for them.
 */
async function loadFloor() {
  const [areas, tables] = await Promise.all([ipcClient.tables.listAreas(), ipcClient.tables.list()])
  return { areas: areas.filter(area => area.isActive), tables: tables.filter(table => table.isActive) }
}

/** The dining areas and their tables. A table shows as occupied as of the last load. */
export function TablesManagementPage({ actor }: { readonly actor: AuthenticatedUser }) {
  const t = useT()
  const { may } = usePermissions(actor)
  const floor = useRequest(loadFloor, [])
  // Null stands for all areas.
  const [areaId, setAreaId] = useState<string | null>(null)
  // One value for both dialogs, so they can't be open together; undefined means neither.
  const [dialog, setDialog] = useState<'area' | 'table'>()
  const onClose = () => setDialog(undefined)
  // Closes at once and doesn't wait for the reload, so the old cards stay in `floor` until the
  // answer arrives or the request itself drops them.
  const onSaved = () => {
    onClose()
    void floor.reload()
  }

  // Empty lists stand in until there is a value, because the dialogs below are drawn outside
  // Loaded and read them too.
  const { areas = [], tables = [] } = floor.value ?? {}
  // An Arabic name that is null or empty falls back to the main one. The result feeds both the
  // category buttons and the options of the table dialog.
  const namedAreas = areas.map(({ id, name, nameAr }) => ({ id, name: t({ en: name, ar: nameAr || name }) }))
  // A table without an area, or in an inactive one, matches no button and shows only while all
  // areas are chosen.
  const shown = tables.filter(table => areaId === null || table.areaId === areaId)
  return (
    <Page>
      <PageHeader overline={t(tableLabels.restaurant)} title={t(tableLabels.title)}>
        {may('sales.manage') && (
          <>
            <Button size="large" onClick={() => setDialog('area')}>
              <Plus />
              {t(tableLabels.addArea)}
            </Button>
            <Button size="large" look="primary" onClick={() => setDialog('table')}>
              <Plus />
              {t(tableLabels.addTable)}
            </Button>
          </>
        )}
      </PageHeader>
      {floor.error && <Alert>{t(tableLabels.loadFailed)}</Alert>}
      <Loaded request={floor} label={t(common.loading)} className="grow">
        {() => (
          <>
            <CategoryButtons
              label={tableLabels.areas}
              categories={namedAreas}
              value={areaId}
              onValueChange={setAreaId}
            />
            {shown.length === 0 && !floor.error && (
              <EmptyState
                icon={<Armchair />}
                title={t(tableLabels.noTables)}
                isNarrowed={tables.length > 0}
              />
            )}
            <ul className="mt-2 grid grid-cols-[repeat(auto-fill,minmax(9.5rem,1fr))] gap-3">
              {shown.map(table => (
                <TableCard key={table.id} table={table} />
              ))}
            </ul>
          </>
        )}
      </Loaded>
      <NewAreaDialog open={dialog === 'area'} sortOrder={areas.length} onSaved={onSaved} onClose={onClose} />
      <NewTableDialog
        open={dialog === 'table'}
        areas={namedAreas.map(({ id, name }) => ({ value: id, text: name }))}
        sortOrder={tables.length}
        onSaved={onSaved}
        onClose={onClose}
      />
    </Page>
  )
}
