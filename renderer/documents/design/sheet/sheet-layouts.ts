/*
 * Describes, for each invoice layout, what the editor needs in order to work on it: how to find
 * the fields, which cells get a remove button, and the styles of the controls.
 * `mountSheetControls` reads these values after every rebuild. The shared field styles come first
 * in each style text, so a layout's own rules win over them at equal specificity.
 */
import { collectCafeFieldSlots, collectRetailFieldSlots, type FieldSlot } from './field-slots.ts'

/** What the editor must know of a document's layout. */
export interface SheetLayout {
  /**
   * Called on the new body before any input is mounted, since the collectors read captions and
   * cells as the document wrote them. An empty list ends the mounting there.
   */
  readonly collectSlots: (page: Document) => FieldSlot[]
  /** Selects each line's product cell, which gets the remove button. */
  readonly productCells: string
  /**
   * Looked up before the style is added, so that repeated rebuilds in one frame don't pile up
   * copies.
   */
  readonly styleId: string
  /**
   * Appended at the end of the head, so at equal specificity it overrides the styles that stand
   * there before it.
   */
  readonly style: string
}

// The sheet is paper: its colours are the same in both themes, and on a narrow screen it keeps its width and scrolls.
const FIELDS = `
  html { scrollbar-width: thin }
  .tedit-input {
    box-sizing: border-box; width: 100%; min-width: 0; margin: 0; padding: 0 2px;
    font: inherit; color: inherit; text-align: -webkit-match-parent; text-align: match-parent;
    background: transparent; border: 1px dashed transparent; border-radius: 3px; outline: none;
  }
  .mono:has(.tedit-input) { direction: inherit }
  .tedit-input:hover { background: #fef9c3; border-color: #94a3b8 }
  .tedit-input:focus { border: 1px solid #2563eb; box-shadow: 0 0 0 2px #bfdbfe }
  :has(> .trow-remove) { position: relative }
  :has(+ .trow-remove) { margin-inline-start: 20px }
  .trow-remove {
    position: absolute; inset-inline-start: 2px; top: 5px; width: 18px; height: 18px; padding: 0;
    font: bold 15px/1 sans-serif; color: #64748b; background: none; border: 0; border-radius: 4px; cursor: pointer;
  }
  .trow-remove:hover { color: #dc2626; background: #fee2e2 }
`

/**
 * `productCells` must match one cell in each item row: the buttons are numbered by the order of
 * these cells, and that number is used as the line index when a line is removed.
 */
export const RETAIL_SHEET: SheetLayout = {
  collectSlots: collectRetailFieldSlots,
  productCells: 'tbody .rl-prod',
  styleId: 'retail-field-edit-style',
  style: `${FIELDS}
    body { min-width: fit-content; padding: 16px }
    .rl-frame { width: 190mm }
    .rl-tax { display: flex; align-items: baseline; gap: 4px; white-space: nowrap; text-align: start }
    :is(.rl-tax, .rl-kv) > :has(.tedit-input) { flex: 1; min-width: 10ch }
    .rl-prod .tedit-input { min-width: 16ch }
    .rl-sku .tedit-input { min-width: 14ch }
    .tpay-chip {
      padding: 1px 10px; font: inherit; font-weight: 700; color: #111827; background: #fff;
      border: 1px solid #111827; border-radius: 999px; cursor: pointer;
    }
    .tpay-chip.on { color: #fff; background: #111827 }
  `,
}

/**
 * It has no chip styles, because the payment chips go only into the retail invoice's totals.
 */
export const CAFE_SHEET: SheetLayout = {
  collectSlots: collectCafeFieldSlots,
  productCells: '.cf-table tbody .cf-prod',
  styleId: 'cafe-field-edit-style',
  style: `${FIELDS}
    body { zoom: 1.3; min-width: fit-content; padding: 12px }
    .cf-sheet { max-width: none; border: 1px solid #d1d5db; box-shadow: 0 2px 12px #0002 }
    :is(.cf-row, .cf-kv) > :has(.tedit-input) { flex: 1 }
    .cf-meta .tedit-input { width: 17ch }
    .cf-meta .mono { text-align: start }
  `,
}
