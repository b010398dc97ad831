/*
 * Builds the shift and the cash service on one database, together with the seeding of the rows
 * they rely on.
 */
import type { Db } from '#main/runtime/index.ts'
import { ONLY_ROW } from '#main/settings/tables.ts'
import { CashService } from './drawer/cash-service.ts'
import { ShiftService } from './shifts/shift-service.ts'
import { cashRegisters, shiftSettings } from './tables.ts'

export type CashDeskServices = ReturnType<typeof createCashDeskServices>

export const createCashDeskServices = (db: Db) => ({
  shifts: new ShiftService(db),
  cash: new CashService(db),
  /** Creates the drawer and the shift settings; existing rows are left alone. */
  seedDefaults: (): void =>
    db.transaction(tx => {
      // The fixed id makes a second run conflict with the existing row, which then keeps its
      // values.
      tx.insert(shiftSettings).values({ id: ONLY_ROW }).onConflictDoNothing().run()
      tx.insert(cashRegisters).values({ id: ONLY_ROW, name: 'Main Register' }).onConflictDoNothing().run()
    }),
})
