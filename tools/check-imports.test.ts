import { expect, test } from 'vitest'
import { refusal } from './check-imports.ts'

test.each([
  ['main/sales/sale-service.ts', '#main/inventory/index.ts', undefined],
  ['main/sales/sale-service.ts', './sale-totals.ts', undefined],
  ['main/sales/sale-service.ts', '#host/desktop-host.ts', undefined],
  ['main/sales/sale-service.ts', 'drizzle-orm/sqlite-core', undefined],
  ['main/sales/sale-service.test.ts', 'vitest', undefined],
  ['main/start.ts', '#host/index.ts', undefined],
  ['main/sales/sale-service.ts', '#main/inventory/movements.ts', 'enter main/inventory/ by its index.ts'],
  ['main/sales/sale-service.ts', '../inventory/movements.ts', 'enter main/inventory/ by its index.ts'],
  ['main/sales/sale-service.ts', '#host/index.ts', 'main/ may not import host/index.ts'],
  ['main/sales/sale-service.ts', '#renderer/shell/money.ts', 'main/ may not import renderer/shell/money.ts'],
  ['main/sales/sale-service.ts', 'react', 'main/ may not load the package react'],
  ['renderer/sales/cart.tsx', '#main/sales/index.ts', 'renderer/ may not import main/sales/index.ts'],
  ['common/money.ts', '#contract/sales.ts', 'common/ may not import contract/sales.ts'],
  ['common/money.ts', '../contract/sales.ts', 'write #contract/sales.ts for a file of another folder'],
])('%s importing %s', (file, specifier, reason) => {
  expect(refusal(file, specifier)).toBe(reason)
})
