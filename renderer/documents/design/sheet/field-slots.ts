/*
 * Finds the places in a built invoice that can become inputs, and pairs each with the key of the
 * value it shows. Each collector first looks for a product name in the item table; without one it
 * returns an empty list, and the sheet stays without controls. Item cells are found by class or
 * position, while the buyer and company rows share a class and are told apart by their Arabic or
 * English captions.
 */
import type { FieldKey } from './field-keys.ts'

/** A place in the document whose content an input replaces. */
export interface FieldSlot {
  readonly key: FieldKey
  readonly host: Element
  /** Codes and numbers are written left to right in both languages. */
  readonly kind: 'text' | 'code' | 'number'
}

const isVatLabel = (caption: string) => /الضريبي|VAT/.test(caption)
const isCrLabel = (caption: string) => /السجل|Commercial|Registration/.test(caption)
const isPostalLabel = (caption: string) => /البريد|Postal/.test(caption)
const isTableLabel = (caption: string) => /الطاولة|Table/.test(caption)

export function collectRetailFieldSlots(page: Document): FieldSlot[] {
  if (!page.querySelector('tbody .rl-pname')) return []
  // The position of a table row becomes the line index in its keys, so the body rows must stand in
  // the same order as the lines of the edits. Quantity and price are taken by column, as the third
  // and fourth cells.
  return [
    ...all(page, 'tbody tr').flatMap((row, index) => [
      ...slot(`line.${index}.name`, row.querySelector('.rl-pname')),
      ...slot(`line.${index}.sku`, row.querySelector('.rl-sku'), 'code'),
      ...slot(`line.${index}.qty`, row.children[2], 'number'),
      ...slot(`line.${index}.price`, row.children[3], 'number'),
    ]),
    ...slot('companyName', page.querySelector('.rl-head .rl-firm')),
    ...slot('buyerName', page.querySelector('.rl-buyer .rl-cname')),
    ...all(page, '.rl-buyer .rl-kv').flatMap(buyerSlot),
    ...all(page, '.rl-head .rl-tax').flatMap(companySlot),
  ]
}

export function collectCafeFieldSlots(page: Document): FieldSlot[] {
  if (!page.querySelector('.cf-table tbody .cf-pname')) return []
  return [
    ...all(page, '.cf-table tbody tr').flatMap((row, index) => [
      ...slot(`line.${index}.name`, row.querySelector('.cf-pname')),
      ...slot(`line.${index}.price`, row.querySelector('.cf-unit'), 'number'),
      ...slot(`line.${index}.qty`, row.querySelector('.cf-qty'), 'number'),
    ]),
    ...slot('companyName', page.querySelector('.cf-firm')),
    ...all(page, '.cf-row')
      .filter(row => isTableLabel(captionOf(row)))
      .flatMap(row => slot('tableNumber', row.lastElementChild, 'code')),
    ...slot('buyerName', page.querySelector('.cf-buyer .cf-bname')),
    ...all(page, '.cf-buyer .cf-kv').flatMap(cafeBuyerSlot),
    ...all(page, '.cf-center .cf-meta').flatMap(companySlot),
  ]
}

/**
 * The VAT test has to come first: a caption such as "VAT Registration" matches both patterns. Any
 * other caption counts as the address.
 */
function buyerSlot(row: Element): FieldSlot[] {
  const caption = captionOf(row)
  if (isVatLabel(caption)) return slot('buyerVat', row.lastElementChild, 'code')
  if (isCrLabel(caption)) return slot('buyerCr', row.lastElementChild, 'code')
  return slot('buyerAddress', row.lastElementChild)
}

/** The café's address and phone rows have no caption; the phone is the one that is set as a number. */
function cafeBuyerSlot(row: Element): FieldSlot[] {
  // With a single child, `captionOf` would return the value itself, and an address that contains
  // "Commercial" would be taken for the CR number.
  if (row.childElementCount > 1) return buyerSlot(row)
  return row.querySelector('.mono') ? [] : slot('buyerAddress', row.firstElementChild)
}

/**
 * The caption may be bare text beside the value, so it is put together from all child nodes except
 * the `.mono` one; the value then has no say in the match. A row with another caption gets no slot
 * and stays plain text.
 */
function companySlot(row: Element): FieldSlot[] {
  const host = row.querySelector('.mono')
  const caption = [...row.childNodes].map(node => (node === host ? '' : node.textContent)).join('')
  if (isVatLabel(caption)) return slot('companyVat', host, 'code')
  if (isCrLabel(caption)) return slot('companyCr', host, 'code')
  return isPostalLabel(caption) ? slot('companyPostal', host, 'code') : []
}

/**
 * Returns a list so that an element that isn't in the document simply adds nothing where the
 * results are spread or flattened.
 */
const slot = (key: FieldKey, host?: Element | null, kind: FieldSlot['kind'] = 'text'): FieldSlot[] =>
  host ? [{ key, host, kind }] : []

const captionOf = (row: Element): string => row.firstElementChild?.textContent ?? ''
const all = (page: Document, selector: string): Element[] => [...page.querySelectorAll(selector)]
