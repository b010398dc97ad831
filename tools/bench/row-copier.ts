import type { DatabaseSync, SQLInputValue } from 'node:sqlite'

/** The columns in which two outbox events of the same kind differ. */
export const EVENT_COLUMNS = ['id', 'eventId', 'entityId', 'createdAt', 'nextRetryAt']

/** Prepares the insert of a copy of the row that `where` finds for the model, with the given columns replaced. */
export const rowCopier =
  (bare: DatabaseSync, modelId: string) =>
  (table: string, where: string, ...replaced: string[]) => {
    const { seq: _, ...model } = bare.prepare(`SELECT * FROM "${table}" WHERE ${where}`).get(modelId) ?? {}
    const kept = Object.keys(model).filter(column => !replaced.includes(column))
    const columns = [...replaced, ...kept]
    const insert = bare.prepare(`INSERT INTO "${table}" (${columns}) VALUES (${columns.map(() => '?')})`)
    const keptValues = kept.map(column => model[column] ?? null)
    return (...values: SQLInputValue[]) => insert.run(...values, ...keptValues)
  }
