import type { Db } from '#main/runtime/index.ts'

export class SettingsSeedService {
  readonly #db: Db

  constructor(db: Db) {
    this.#db = db
  }

  seedDefaults(): void {}
}
