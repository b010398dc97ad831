import { ignoreDamage, type Tx } from '#main/runtime/index.ts'

/** One step of taking over from a shop that may be damaged: what can't be read there doesn't undo the other steps. */
export const keepReadable = (restored: Tx, step: () => void): void =>
  ignoreDamage('zatca', () => restored.part(step))
