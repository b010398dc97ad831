/*
 * Lists and saves dining areas and their tables. A save without an id inserts a row under a new
 * one, and a save with an id updates that row. The row and the record of the change are written in
 * one transaction, so neither stays without the other. Listing and saving tables share one query,
 * which adds the area's name and whether an open order sits there.
 */
import { and, eq, ne, sql } from 'drizzle-orm'
import type { AuthenticatedUser } from '#contract/access.ts'
import { notFound, refusal } from '#contract/domain-error.ts'
import { orderMessages } from '#contract/messages/order-messages.ts'
import type {
  RestaurantAreaSummary,
  RestaurantTableSummary,
  SaveRestaurantAreaInput,
  SaveRestaurantTableInput,
} from '#contract/restaurant.ts'
import { recordChange } from '#main/access/index.ts'
import {
  countRows,
  type Db,
  findRow,
  insertRow,
  mustExist,
  newId,
  type Reader,
  updateRow,
} from '#main/runtime/index.ts'
import { OPEN_ORDERS } from './order-status.ts'
import { restaurantAreas as areas, restaurantTables as tables } from './tables.ts'

/** The café's dining areas and their tables. */
export class FloorService {
  readonly #db: Db

  constructor(db: Db) {
    this.#db = db
  }

  listAreas(): RestaurantAreaSummary[] {
    const { id, name, nameAr, sortOrder, isActive } = areas
    // The last key settles areas with the same position and name, so their order stays the same.
    return this.#db
      .select({ id, name, nameAr, sortOrder, isActive })
      .from(areas)
      .orderBy(sortOrder, name, areas.seq)
      .all()
  }

  saveArea(input: SaveRestaurantAreaInput, actor: AuthenticatedUser): RestaurantAreaSummary {
    const { areaId, ...area } = input
    const id = areaId ?? newId()
    // An Arabic name that is empty or left out is stored as null.
    const fields = { ...area, nameAr: area.nameAr || null }
    return this.#db.transaction(tx => {
      if (areaId) updateRow(tx, areas, id, fields)
      else insertRow(tx, areas, { id, ...fields })
      recordChange(tx, {
        actor,
        action: 'restaurant-area.save',
        entity: 'RestaurantArea',
        entityId: id,
        newValue: { name: area.name },
      })
      return { id, ...fields }
    })
  }

  listTables(): RestaurantTableSummary[] {
    return tableSummaries(this.#db).orderBy(tables.sortOrder, tables.code).all()
  }

  saveTable(input: SaveRestaurantTableInput, actor: AuthenticatedUser): RestaurantTableSummary {
    // An area or a number of seats that is left out becomes null, so saving a table without its
    // area takes it out of that area.
    const { tableId, areaId = null, seats = null, ...table } = input
    const { code } = table
    const id = tableId ?? newId()
    const fields = { ...table, areaId, name: table.name || null, seats }
    return this.#db.transaction(tx => {
      // Checked in the transaction that writes the table, so the area can't disappear in between.
      if (areaId && !findRow(tx, areas, areaId)) throw notFound(orderMessages.selectedAreaNotFound)
      // The table itself doesn't count, so it can be saved again under its own code. A new id
      // matches no row, so there any table with the code is a clash. Inactive tables hold on to
      // their codes too.
      if (countRows(tx, tables, and(eq(tables.code, code), ne(tables.id, id))) > 0)
        throw refusal(orderMessages.tableCodeTaken)
      if (tableId) updateRow(tx, tables, id, fields)
      else insertRow(tx, tables, { id, ...fields })
      recordChange(tx, {
        actor,
        action: 'restaurant-table.save',
        entity: 'RestaurantTable',
        entityId: id,
        newValue: { code },
      })
      // Read through the transaction, which already sees the new row, because the area's name and
      // the occupancy aren't part of the input.
      return mustExist(tableSummaries(tx).where(eq(tables.id, id)).get())
    })
  }
}

/**
 * The left join keeps tables without an area, with null as the area's name. SQLite answers EXISTS
 * with 0 or 1, hence the mapping to a boolean.
 */
const tableSummaries = (db: Reader) =>
  db
    .select({
      id: tables.id,
      areaId: tables.areaId,
      areaName: areas.name,
      code: tables.code,
      name: tables.name,
      seats: tables.seats,
      sortOrder: tables.sortOrder,
      isActive: tables.isActive,
      occupied: sql`EXISTS (SELECT 1 FROM ${OPEN_ORDERS} WHERE "tableId" = ${tables.id})`.mapWith(Boolean),
    })
    .from(tables)
    .leftJoin(areas, eq(areas.id, tables.areaId))
