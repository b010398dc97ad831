import { createHash, hash } from 'node:crypto'
import { existsSync, mkdirSync, readdirSync, readFileSync, renameSync, rmSync } from 'node:fs'
import { join } from 'node:path'
import { DatabaseSync } from 'node:sqlite'
import { applyBundledMigrations } from '#main/runtime/index.ts'
import { root } from '../../root.ts'
import { buildShop } from './build-shop.ts'

const FOLDER = join(root, '.bench', 'big-shop')
const MIGRATIONS = join(root, 'database', 'migrations')

export const BIG_SHOP = { products: 20_000, customers: 2000, days: 365, sales: 200_000 }

/**
 * The database of the big shop; work on a copy of it (`openBenchShop`). It is built when it is missing, when this
 * folder's code has changed or when a migration was edited. A new migration is applied to it.
 */
export async function ensureBigShop(): Promise<string> {
  const file = join(FOLDER, `${hashOfRecipe()}.db`)
  if (existsSync(file) && !hasEditedMigration(file)) {
    applyBundledMigrations(file, MIGRATIONS)
    return file
  }
  console.error(`Building the big shop in ${FOLDER}; this takes some minutes, once …`)
  rmSync(FOLDER, { recursive: true, force: true })
  mkdirSync(FOLDER, { recursive: true })
  // under another name, so that an interrupted build is never taken for the shop
  const unfinished = join(FOLDER, 'unfinished.db')
  await buildShop(unfinished, BIG_SHOP)
  renameSync(unfinished, file)
  return file
}

function hashOfRecipe(): string {
  const digest = createHash('sha256')
  for (const name of readdirSync(import.meta.dirname).sort())
    if (!name.endsWith('.test.ts')) digest.update(readFileSync(join(import.meta.dirname, name)))
  return digest.digest('hex').slice(0, 12)
}

function hasEditedMigration(file: string): boolean {
  using connection = new DatabaseSync(file)
  const applied = connection.prepare('SELECT "migration_name", "checksum" FROM "_schema_migrations"').all()
  return applied.some(({ migration_name, checksum }) => {
    const script = join(MIGRATIONS, String(migration_name), 'migration.sql')
    return !existsSync(script) || hash('sha256', readFileSync(script)) !== checksum
  })
}
