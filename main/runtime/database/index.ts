export { createdAt, flag, newId, recordKeys, updatedAt } from './columns.ts'
export { checkDatabaseConnection } from './connection-check.ts'
export { copyGivenRows, copyRows } from './copy-rows.ts'
export {
  DamagedDatabase,
  damagedNameOf,
  ForeignRows,
  ignoreDamage,
  isDamage,
  keepDamaged,
  keptDamaged,
  unlessDamaged,
} from './damaged-database.ts'
export { type Db, openDatabase, packed } from './database.ts'
export { DatabaseError, type DatabaseErrorCode, sqliteCodeOf } from './database-error.ts'
export { DATABASE_FILE_NAME, resolveDatabaseFilePath } from './database-file.ts'
export { createDatabaseRuntime, type DatabaseRuntime, disconnectDatabase } from './database-runtime.ts'
export { alignProductVat } from './ensure-database-ready.ts'
export type { Exact } from './exact.ts'
export { isSoundDatabase, isSoundShop, openFinished } from './finished-database.ts'
export { holdsData } from './holds-data.ts'
export {
  analyseGrownSmallTables,
  keepStatisticsFresh,
  refreshStatistics,
  runSqliteMaintenance,
} from './maintenance.ts'
export { applyBundledMigrations } from './migrations.ts'
export { type DatabaseOptions, openReadyDatabase } from './open-ready-database.ts'
export { prepared, preparedSql, type Slot } from './prepared.ts'
export {
  contains,
  countRows,
  mustExist,
  nameContains,
  orNotFound,
  rowsOfPage,
  startsWith,
  where,
} from './queries.ts'
export type { Reader } from './reader.ts'
export { findRow, insertRow, type RecordTable, updateRow } from './rows.ts'
export { SettingsRepository } from './settings-repository.ts'
export { dataRootOf, readStorageStatus } from './storage-status.ts'
export { appMetadata } from './tables.ts'
export { DATABASE_WRITES, type Tx } from './transaction.ts'
