import { createStore } from 'zustand'
import { countedQuantitySchema } from '#contract/inventory.ts'
import type {
  SafeStocktakeSummary,
  StocktakeLineSummary,
  UpdateStocktakeLineInput,
} from '#contract/stocktakes.ts'

export type CountLine = StocktakeLineSummary & { readonly stocktakeId: string }

/** A count entered on this screen. It is newer than what the line was loaded with. */
export interface Count {
  /** Of a saved count: the line as the service answered it. */
  readonly line: CountLine
  /** What was typed. A line that was confirmed untouched has none: it holds what is expected when it is saved. */
  readonly text?: string
  readonly state: 'typed' | 'saving' | 'saved' | 'failed'
  readonly failure?: unknown
  /** Of a typed count: when its last key was struck. */
  readonly typedAt?: number
  /** When it was typed or confirmed: the tills go on selling until it is saved. */
  readonly countedAt?: number
  /** What was there before it was typed: it comes back if the keys turn out to be a scan, or the field is emptied. */
  readonly before?: { readonly count: Count | undefined; readonly text: string }
}

/** Between the last key of a typed count and the first of a scan. A scanner's own keys come faster. */
const SCAN_GAP_MS = 150

/** By the id of the line. */
type Counts = ReadonlyMap<string, Count>

export const newestLine = (line: CountLine, count: Count | undefined): CountLine =>
  count?.state === 'saved' ? count.line : line

/** What a line's field shows. A shelf can't hold less than nothing, whatever the books expect. */
export function countText(line: CountLine, count: Count | undefined): string {
  const { countedQty, expectedQty } = newestLine(line, count)
  return count?.text ?? String(countedQty ?? Math.max(0, expectedQty))
}

const isEmptied = (count: Count | undefined): boolean => count?.state === 'typed' && count.text?.trim() === ''

/** False for what the service refuses, such as 12.5. */
const isQuantity = ({ text }: Count): boolean =>
  text === undefined || countedQuantitySchema.safeParse(Number(text)).success

/** The count that holds. An emptied field says nothing, so the last quantity that was entered before does. */
export function validCount(count: Count | undefined): Count | undefined {
  let valid = count
  if (isEmptied(count))
    while (valid && (valid.state === 'typed' || !isQuantity(valid))) valid = valid.before?.count
  return valid
}

export function isCounted(line: CountLine, count: Count | undefined): boolean {
  const valid = validCount(count)
  return valid ? valid.state === 'saving' || valid.state === 'saved' : line.countedQty !== null
}

export const failedCounts = (counts: Counts, stocktakeId: string): Count[] =>
  [...counts.values()].filter(({ line, state }) => state === 'failed' && line.stocktakeId === stocktakeId)

/** Holds the counts that are typed, and saves them one after the other, so that a line's last count wins. */
export function createCountSheet(send: (count: UpdateStocktakeLineInput) => Promise<readonly CountLine[]>) {
  const store = createStore<Counts>(() => new Map())
  let lastSave = Promise.resolve()

  const countOf = (line: CountLine) => store.getState().get(line.id)
  const put = (count: Count) => store.setState(counts => new Map(counts).set(count.line.id, count), true)
  const putBack = (line: CountLine, count: Count | undefined) =>
    count
      ? put(count)
      : store.setState(counts => new Map(counts.entries().filter(([id]) => id !== line.id)), true)

  function save(line: CountLine): void {
    const { text, countedAt = Date.now(), before } = validCount(countOf(line)) ?? {}
    const saving: Count = { line, text, state: 'saving', countedAt, before }
    const finish = (outcome: Count) => {
      // the answer says nothing about what has been typed since
      if (countOf(line) === saving) put(outcome)
    }
    put(saving)
    const { stocktakeId, productId } = line
    lastSave = lastSave
      .then(() => {
        const countedQty = text === undefined ? null : Number(text)
        const countedMsAgo = Math.max(0, Date.now() - countedAt)
        return send({ stocktakeId, productId, countedQty, countedMsAgo })
      })
      .then(
        ([saved = line]) => finish({ line: saved, state: 'saved' }),
        failure => finish({ ...saving, state: 'failed', failure }),
      )
  }

  function type(line: CountLine, text: string, typedAt = 0): void {
    const count = countOf(line)
    const isSameBurst = count?.typedAt !== undefined && typedAt - count.typedAt < SCAN_GAP_MS
    const before = isSameBurst ? count.before : { count, text: countText(line, count) }
    put({ line, text, state: 'typed', typedAt, countedAt: Date.now(), before })
  }

  return {
    store,

    type,

    /** For a field that got its text back after a scan: nobody has counted anew. */
    takeBack(line: CountLine, text: string): void {
      const before = countOf(line)?.before ?? { count: undefined, text: countText(line, undefined) }
      // the end of a save that was typed over is not known
      if (before.count?.state === 'saving' || before.text !== text) type(line, text)
      else putBack(line, before.count)
    },

    /**
     * Takes what was typed as the count, and an untouched line as it is expected. A saved count is not sent again: the
     * service would compare it with the stock of now, and take what was sold since for a surplus.
     */
    confirm(line: CountLine): void {
      const count = countOf(line)
      if (!isEmptied(count) && !isCounted(line, count)) save(line)
    },

    /** For a field that is left without accepting what it proposes. An emptied one shows again what holds. */
    saveIfTyped(line: CountLine): void {
      const count = countOf(line)
      if (count?.state !== 'typed') return
      const valid = validCount(count)
      // the end of a save that was typed over is not known
      if (valid && valid.state !== 'saved') save(line)
      else putBack(line, valid)
    },

    /** Sends what is typed or has failed, and waits for all that is on its way. True when nothing is left unsaved. */
    async saveAll(stocktakeId: string): Promise<boolean> {
      const isUnsaved = (count: Count) => (validCount(count)?.state ?? 'saved') !== 'saved'
      const unsaved = () =>
        [...store.getState().values()].filter(
          count => count.line.stocktakeId === stocktakeId && isUnsaved(count),
        )
      for (const { line, state } of unsaved()) if (state !== 'saving') save(line)
      await lastSave
      return unsaved().length === 0
    },

    /** The counts that are saved by now. Lines that are read after this call hold them, or newer ones of others. */
    savedByNow: (): ReadonlySet<Count> =>
      new Set(
        store
          .getState()
          .values()
          .filter(({ state }) => state === 'saved'),
      ),

    /** Lets the lines speak for these counts again, unless they have been changed since. */
    forget: (saved: ReadonlySet<Count>): void =>
      store.setState(counts => new Map(counts.entries().filter(([, count]) => !saved.has(count))), true),
  }
}

export const linesToCount = ({ id, lines }: SafeStocktakeSummary): CountLine[] =>
  lines.map(line => ({ ...line, stocktakeId: id }))
