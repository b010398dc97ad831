import { Column, getTableName, is, SQL } from 'drizzle-orm'

export interface SelectedField {
  readonly path: readonly string[]
  readonly field: unknown
}
interface Decoder {
  mapFromDriverValue(value: unknown): unknown
}
type Row = Record<string, unknown>

/**
 * Maps the rows of one query to records like drizzle's own mapper, but picks each column's decoder once per
 * query instead of once per value.
 */
export function rowMapper(
  fields: readonly SelectedField[],
  /** For each joined table: true if every row has a match in it. */
  joined: Readonly<Record<string, boolean>> | undefined,
): (values: readonly unknown[]) => Row {
  const columns = fields.map(({ path, field }) => ({ path, decoder: decoderOf(field) }))
  const optional = joined ? optionalRecords(fields, joined) : []
  return values => {
    const record: Row = {}
    for (let index = 0; index < columns.length; index++) {
      const column = columns[index] as (typeof columns)[number]
      const value = values[index]
      place(record, column.path, value === null ? null : column.decoder.mapFromDriverValue(value))
    }
    for (const { name, columns: own } of optional)
      if (own.every(index => values[index] === null)) record[name] = null
    return record
  }
}

function decoderOf(field: unknown): Decoder {
  if (is(field, Column)) return field
  // drizzle's types don't expose the decoder of an expression
  const expression = (is(field, SQL) ? field : (field as { sql: SQL }).sql) as unknown as { decoder: Decoder }
  return expression.decoder
}

function place(record: Row, path: readonly string[], value: unknown): void {
  let node = record
  for (let depth = 0; depth < path.length - 1; depth++) {
    const name = path[depth] as string
    node[name] ??= {}
    node = node[name] as Row
  }
  node[path.at(-1) as string] = value
}

/** The records that are null as a whole when the join found no row for them. */
function optionalRecords(fields: readonly SelectedField[], joined: Readonly<Record<string, boolean>>) {
  const records = new Map<string, { tables: Set<string>; columns: number[] }>()
  fields.forEach(({ path, field }, index) => {
    const [name] = path
    if (path.length !== 2 || name === undefined || !is(field, Column)) return
    const record = records.get(name) ?? { tables: new Set(), columns: [] }
    record.tables.add(getTableName(field.table))
    record.columns.push(index)
    records.set(name, record)
  })
  return [...records]
    .filter(([, { tables }]) => tables.size === 1 && ![...tables].some(table => joined[table]))
    .map(([name, { columns }]) => ({ name, columns }))
}
