import { type AccessibleElement, accessibleElements } from './accessible-elements.ts'
import type { AttachedPage, ElementId } from './attached-page.ts'
import { eventually, NotYet } from './eventually.ts'
import { fillDate, placeOf, textIn } from './in-page.ts'
import { SELECT_ALL, strike } from './keys.ts'

/** A part of a page, and what a person does in it. Everything waits until it can be done. */
export class Part {
  readonly #page: AttachedPage
  readonly #find: () => Promise<ElementId>

  constructor(page: AttachedPage, find: () => Promise<ElementId>) {
    this.#page = page
    this.#find = find
  }

  /** The part of this accessible role that has the text as its name or shows it, such as one row of a table. */
  within(role: string, text: string): Part {
    return new Part(this.#page, async () => {
      const all = await accessibleElements(this.#page, await this.#find(), role)
      const ids = await Promise.all(all.map(element => element.id()))
      const texts = await Promise.all(ids.map(id => this.#textOf(id)))
      const holds = (index: number) =>
        plain(all[index]?.name ?? '') === plain(text) || texts[index]?.includes(plain(text))
      return only(
        ids.filter((_, index) => holds(index)),
        `${role} with "${text}"`,
      )
    })
  }

  /** Waits for the element of this accessible role and name, which needn't be enabled. */
  async find(role: string, name: string): Promise<void> {
    await eventually(() => this.#element(role, name))
  }

  /** Presses the element of this accessible role and name as soon as nothing is in the way. */
  async click(role: string, name: string): Promise<void> {
    await this.#press(role, name)
  }

  /** Types the text in place of what the field holds; a date as `2026-12-31`. */
  async type(role: string, name: string, text: string): Promise<void> {
    const field = await this.#press(role, name)
    if (await this.#page.callOn(field, fillDate, text)) return
    await strike(this.#page, [SELECT_ALL])
    // not key by key: that fast, only a barcode scanner types
    if (text) await this.#page.send('Input.insertText', { text })
    else await strike(this.#page, ['Delete'])
  }

  /** Opens a list and presses one of its options. */
  async choose(role: string, name: string, option: string): Promise<void> {
    await this.click(role, name)
    await this.click('option', option)
  }

  /** Gives a file to the file chooser of this name, as the system's dialog does. */
  async upload(name: string, file: string): Promise<void> {
    const objectId = await eventually(async () => {
      const { isDisabled, id } = await this.#element('button', name)
      if (isDisabled) throw new NotYet(`The file chooser "${name}" is disabled`)
      return await id()
    })
    await this.#page.send('DOM.setFileInputFiles', { files: [file], objectId })
  }

  async see(text: string): Promise<void> {
    await eventually(async () => {
      const seen = await this.#textOf(await this.#find())
      if (!seen.includes(plain(text))) throw new NotYet(`"${text}" isn't to be seen, but:\n${seen}`)
    })
  }

  async gone(text: string): Promise<void> {
    await eventually(async () => {
      const seen = await this.#textOf(await this.#find())
      if (seen.includes(plain(text))) throw new NotYet(`"${text}" is still to be seen:\n${seen}`)
    })
  }

  async #press(role: string, name: string): Promise<ElementId> {
    const { element, x, y } = await eventually(async () => {
      const { isDisabled, id } = await this.#element(role, name)
      if (isDisabled) throw new NotYet(`The ${role} "${name}" is disabled`)
      const element = await id()
      const place = await this.#page.callOn(element, placeOf)
      if (typeof place === 'string') throw new NotYet(`The ${role} "${name}" ${place}`)
      return { element, ...place }
    })
    const press = { x, y, button: 'left', clickCount: 1 }
    const events = [
      { type: 'mouseMoved', x, y },
      { type: 'mousePressed', ...press },
      { type: 'mouseReleased', ...press },
    ]
    await Promise.all(events.map(event => this.#page.send('Input.dispatchMouseEvent', event)))
    return element
  }

  async #element(role: string, name: string): Promise<AccessibleElement> {
    const all = await accessibleElements(this.#page, await this.#find(), role)
    const named = all.filter(one => plain(one.name) === plain(name))
    const names = all.map(one => `"${plain(one.name)}"`).join(', ')
    return only(named, `${role} "${name}" among: ${names || 'none'}`)
  }

  async #textOf(element: ElementId): Promise<string> {
    return plain(await this.#page.callOn(element, textIn))
  }
}

function only<Value>(found: readonly Value[], what: string): Value {
  const [first, second] = found
  if (first === undefined) throw new NotYet(`There is no ${what}`)
  if (second !== undefined) throw new NotYet(`There are ${found.length}, so look within a part: ${what}`)
  return first
}

/** Without what nobody sees: the marks of writing direction, and how wide or hard a space is. */
const plain = (text: string): string =>
  text
    .replace(/[\u061c\u200e\u200f\u202a-\u202e\u2066-\u2069]/g, '')
    .replace(/[^\S\n]+/g, ' ')
    .trim()
