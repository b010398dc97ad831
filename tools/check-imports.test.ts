/*
 * Pins down the import checker's answers in three groups: single imports judged by `refusal`,
 * circles between files, and writes to a table that another subsystem owns. The last two go
 * through `findFaults`, with the sources written inline as strings and keyed by path.
 */
import { expect, test } from 'vitest'
import { findFaults } from './check-imports.ts'
import { refusal } from './import-rules.ts'

// Each row is the importing file, the specifier and the expected reason; `undefined` means that
// the import is allowed. Several rows differ in one point only: main/cashdesk/ may load the
// tables.ts of main/sales/ but not its index.ts, and a relative path into main/inventory/ gets the
// same answer as the `#main` one.
test.each([
  ['main/sales/sale-service.ts', '#main/cashdesk/index.ts', undefined],
  ['main/cashdesk/shift-totals.ts', '#main/sales/tables.ts', undefined],
  [
    'main/cashdesk/shift-totals.ts',
    '#main/sales/index.ts',
    'main/sales/ stands above main/cashdesk/: hand the call in at assembly',
  ],
  ['main/sales/tables.ts', '#main/catalog/index.ts', 'a tables.ts may not load main/catalog/index.ts'],
  [
    'main/lottery/draw.ts',
    '#main/runtime/index.ts',
    'give main/lottery/ its place in the order of tools/import-rules.ts',
  ],
  [
    'renderer/ui/pager.tsx',
    '#renderer/shell/routes.ts',
    'renderer/ui/ may import no other folder of the screens',
  ],
  ['main/sales/sale-service.ts', './sale-totals.ts', undefined],
  ['main/sales/sale-service.ts', '#host/desktop-host.ts', undefined],
  ['main/sales/sale-service.ts', 'drizzle-orm/sqlite-core', undefined],
  ['main/sales/sale-service.test.ts', 'vitest', undefined],
  ['main/start.ts', '#host/index.ts', undefined],
  [
    'main/sales/sale-service.ts',
    '#main/inventory/movements.ts',
    'enter main/inventory/ by its index.ts or a tables.ts',
  ],
  [
    'main/sales/sale-service.ts',
    '../inventory/movements.ts',
    'enter main/inventory/ by its index.ts or a tables.ts',
  ],
  ['main/sales/sale-service.ts', '#host/index.ts', 'main/ may not import host/index.ts'],
  ['main/sales/sale-service.ts', '#renderer/shell/money.ts', 'main/ may not import renderer/shell/money.ts'],
  ['main/sales/sale-service.ts', 'react', 'main/ may not load the package react'],
  ['renderer/sales/cart.tsx', '#main/sales/index.ts', 'renderer/ may not import main/sales/index.ts'],
  ['common/money.ts', 'node:fs', 'common/ runs in the page, without Node'],
  ['main/sales/sale-service.ts', './test-sales.ts', 'only tests may import main/sales/test-sales.ts'],
  ['common/money.ts', '#contract/sales.ts', 'common/ may not import contract/sales.ts'],
  ['common/money.ts', '../contract/sales.ts', 'write #contract/sales.ts for a file of another folder'],
])('%s importing %s', (file, specifier, reason) => {
  expect(refusal(file, specifier)).toBe(reason)
})

test('import circles are refused, with Windows paths too, except through type or dynamic imports', () => {
  // a.ts loads b.ts and b.ts loads a.ts back, which is the one circle. b.ts also loads c.ts, but
  // c.ts points back only through a type import and a dynamic one, so nothing closes there. The
  // `type` inside the braces of b.ts covers a single name, so that line still counts as a load.
  const sources = {
    'main\\sales\\a.ts': "import { b } from './b.ts'\nimport 'react'",
    'main\\sales\\b.ts': "export { type A, a } from './a.ts'\nimport { c } from './c.ts'",
    'main\\sales\\c.ts': "import type { B } from './b.ts'\nconst a = await import('./a.ts')",
  }
  expect(findFaults(new Map(Object.entries(sources)))).toEqual([
    'main/sales/a.ts: main/ may not load the package react',
    'import circle: main/sales/a.ts → main/sales/b.ts → main/sales/a.ts',
  ])
})

// `true` marks a statement that writes `sales`, also through a second name, a loop variable or raw
// SQL in either case. Reading the table, or using its columns in a write to another one, is
// `false`.
test.each([
  ['tx.update(sales).set({ saleId }).run()', true],
  ['tx\n  .delete(\n    sales,\n  )', true],
  ['updateRow(tx, sales, id, { notes })', true],
  ['copyRows(source, tx, sales)', true],
  [`tx.run(sql\`UPDATE \${sales} SET "notes" = NULL\`)`, true],
  ['tx.run(sql`DELETE FROM "Sale"`)', true],
  ['tx.run(sql`delete from Sale`)', true],
  ['insertRow(this.tx(), sales, {})', true],
  ['const written = sales\ntx.update(written).run()', true],
  ['for (const table of [orders, sales]) tx.delete(table).run()', true],
  ['findRow(tx, sales, id)', false],
  [`tx.update(orders).set({ total: sql\`(SELECT count(*) FROM \${sales})\` }).run()`, false],
  ['insertRow(tx, orders, { saleId: sales.id })', false],
])("of another subsystem's table, %j is refused: %j", (statement, isWrite) => {
  const tables = "export const sales = sqliteTable('Sale', {})"
  const source = (table: string) => `import { sales${table} } from '#main/sales/tables.ts'\n`
  const faultsOf = (files: Record<string, string>) =>
    findFaults(new Map(Object.entries({ 'main/sales/tables.ts': tables, ...files })))
  // The message names `sales` even where the file imports it as `documents`.
  const refused = (file: string) =>
    isWrite ? [`${file}: only main/sales/ may write sales: call a function of it that does`] : []
  const [file, own] = ['main/online/orders.ts', 'main/sales/tickets.ts']
  expect(faultsOf({ [file]: source('') + statement })).toEqual(refused(file))
  const renamed = statement.replaceAll('sales', 'documents')
  expect(faultsOf({ [file]: source(' as documents') + renamed })).toEqual(refused(file))
  // The owning folder may write its table, so each statement passes here.
  expect(faultsOf({ [own]: `import { sales } from './tables.ts'\n${statement}` })).toEqual([])
})
