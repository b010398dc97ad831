import type { Db } from '#main/runtime/index.ts'
import { InventoryService } from './inventory-service.ts'

export type Phase6Services = ReturnType<typeof createPhase6Services>

export const createPhase6Services = (db: Db) => ({ inventory: new InventoryService(db) })
