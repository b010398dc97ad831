import { isForTests } from './import-rules.ts'

interface Table {
  readonly owner: string
  readonly name: string
  readonly sqlName: string
}

const TABLE = /export const (\w+) = sqliteTable\(\s*'(\w+)'/g
const IMPORT = /import\s*\{([^}]*)\}\s*from/g
const SQL_WRITE = '(?:INSERT(?: OR \\w+)? INTO|REPLACE INTO|UPDATE(?: OR \\w+)?|DELETE FROM)'

/** The places where a subsystem of main/ writes a table of another. Only the owner of a table may write it. */
export function foreignWrites(sources: ReadonlyMap<string, string>): string[] {
  const files = [...sources].filter(([file]) => file.startsWith('main/') && !isForTests(file))
  const tables = files
    .filter(([file]) => file.endsWith('/tables.ts'))
    .flatMap(([file, source]) =>
      source
        .matchAll(TABLE)
        .map(([, name = '', sqlName = '']): Table => ({ owner: subsystemOf(file), name, sqlName }))
        .toArray(),
    )
  return files.flatMap(([file, source]) =>
    tables
      .filter(table => table.owner !== subsystemOf(file) && writes(source, table))
      .map(
        ({ owner, name }) =>
          `${file}: only main/${owner}/ may write ${name}: call a function of it that does`,
      ),
  )
}

const subsystemOf = (file: string): string => file.split('/')[1] ?? ''

function writes(source: string, { name, sqlName }: Table): boolean {
  if (source.includes(sqlName) && new RegExp(`\\b${SQL_WRITE}\\s+"?${sqlName}\\b`, 'i').test(source))
    return true
  return localNames(source, name).some(local =>
    new RegExp(
      `\\.(?:insert|update|delete)\\(\\s*${local}\\b` +
        `|\\b(?:insertRow|updateRow|copyRows)\\((?:(?:[^,()]|\\([^()]*\\))+,){1,2}\\s*${local}\\b` +
        `|\\b${SQL_WRITE}\\s+\\$\\{${local}\\}` +
        // under another name, such as in a loop over tables, it could be written unseen
        `|\\bconst \\w+ = ${local}\\s*(?:[;,\\n]|$)|\\bof \\[[^\\]]*\\b${local}\\b(?!\\.)`,
    ).test(source),
  )
}

/** What a file calls an imported table, which may be renamed by its import. */
const localNames = (source: string, name: string): string[] =>
  source.includes(name)
    ? source
        .matchAll(IMPORT)
        .flatMap(([, names = '']) => names.split(','))
        .map(each => each.trim().split(/\s+as\s+/))
        .filter(([imported]) => imported === name)
        .map(each => each.at(-1) ?? name)
        .toArray()
    : []
