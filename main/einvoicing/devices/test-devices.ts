import { readdirSync } from 'node:fs'
import { join } from 'node:path'
import type { Db } from '#main/runtime/index.ts'
import { zatcaCertificates } from '../tables.ts'

interface Linked {
  readonly userDataFolder: string
  readonly deviceId: string
}

export const stateFileOf = ({ userDataFolder, deviceId }: Linked): string =>
  join(userDataFolder, 'zatca', `${deviceId}.production.enc`)

/** Without the key file. */
export const stateFilesIn = (userDataFolder: string): string[] =>
  readdirSync(join(userDataFolder, 'zatca')).filter(name => !name.startsWith('.'))

export const certificatesIn = (db: Db) =>
  db.select().from(zatcaCertificates).orderBy(zatcaCertificates.seq).all()

/** Makes every insert into the table fail. */
export const refuseInserts = (db: Db, table: string): void =>
  db.execute(
    `CREATE TEMP TRIGGER "full" BEFORE INSERT ON "${table}" BEGIN SELECT RAISE(ABORT, 'disk full'); END`,
  )
