import { type AccessibleElement, accessibleElements } from './accessible-elements.ts'
import type { AttachedPage, ElementId } from './attached-page.ts'
import { eventually, NotYet } from './eventually.ts'
import { aimAt, type Point, placeOf, textIn } from './in-page.ts'
import { SELECT_ALL, strike } from './keys.ts'

interface Reached {
  readonly element: ElementId
  readonly point: Point
}

/** A region of a page and the user's actions in it. Each action retries until it is possible. */
export class Part {
  readonly #page: AttachedPage
  readonly #find: () => Promise<ElementId>

  constructor(page: AttachedPage, find: () => Promise<ElementId>) {
    this.#page = page
    this.#find = find
  }

  /**
   * Narrows to the element of this role that has the text as its name or contains it, such as a table row.
   */
  within(role: string, text: string): Part {
    return new Part(this.#page, async () => {
      const all = await accessibleElements(this.#page, await this.#find(), role)
      const ids = await Promise.all(all.map(element => element.id()))
      const texts = await Promise.all(ids.map(id => this.#textOf(id)))
      const names = all.map(({ name }, index) => plain(name) || (texts[index] ?? ''))
      return only(
        ids.filter((_, index) => names[index] === plain(text) || texts[index]?.includes(plain(text))),
        `${role} with "${text}" among: ${listed(names)}`,
      )
    })
  }

  /** Waits for the element of this accessible role and name, which needn't be enabled. */
  async find(role: string, name: string): Promise<void> {
    await eventually(() => this.#element(role, name))
  }

  /** Clicks the element of this accessible role and name once it is enabled and uncovered. */
  async click(role: string, name: string): Promise<void> {
    await this.#press(role, name)
  }

  /** Clicks twice at one point, whatever lies there once `between` has happened. */
  async doubleClick(role: string, name: string, between: () => Promise<void>): Promise<void> {
    const { point } = await this.#press(role, name)
    await between()
    await this.#clickAt(point, 'left', 2)
  }

  async rightClick(role: string, name: string): Promise<void> {
    await this.#press(role, name, 'right')
  }

  /** Replaces the field's text. */
  async type(role: string, name: string, text: string): Promise<void> {
    await this.#press(role, name)
    await strike(this.#page, [SELECT_ALL])
    // inserted at once: keystrokes this fast would look like a barcode scan
    if (text) await this.#page.send('Input.insertText', { text })
    else await strike(this.#page, ['Delete'])
  }

  /** Opens a dropdown and clicks one of its options. */
  async choose(role: string, name: string, option: string): Promise<void> {
    await this.click(role, name)
    await this.click('option', option)
  }

  /** Sets the file of the file input with this name, bypassing the system's dialog. */
  async upload(name: string, file: string): Promise<void> {
    const objectId = await eventually(async () => {
      const { isDisabled, id } = await this.#element('button', name)
      if (isDisabled) throw new NotYet(`The file chooser "${name}" is disabled`)
      return await id()
    })
    await this.#page.send('DOM.setFileInputFiles', { files: [file], objectId })
  }

  /** Drags a file from outside the window onto the element. */
  async drop(role: string, name: string, file: string): Promise<void> {
    const { x, y } = (await eventually(() => this.#reach(role, name))).point
    const data = { items: [], files: [file], dragOperationsMask: 1 }
    for (const type of ['dragEnter', 'dragOver', 'dragOver', 'drop'])
      await this.#page.send('Input.dispatchDragEvent', { type, x, y, data })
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

  /** Fails until the element is enabled, not moving and not covered. */
  async #reach(role: string, name: string): Promise<Reached> {
    const { isDisabled, id } = await this.#element(role, name)
    if (isDisabled) throw new NotYet(`The ${role} "${name}" is disabled`)
    const element = await id()
    const point = await this.#page.callOn(element, placeOf)
    if (typeof point === 'string') throw new NotYet(`The ${role} "${name}" ${point}`)
    return { element, point }
  }

  #press(role: string, name: string, button: 'left' | 'right' = 'left'): Promise<Reached> {
    return eventually(async () => {
      const { element, point } = await this.#reach(role, name)
      await this.#page.callOn(element, aimAt)
      await this.#clickAt(point, button, 1).catch(({ message }) => {
        throw new Error(message) // no `NotYet`: the press may have arrived, and must not be repeated
      })
      // a press that has closed or replaced the page can't be asked any more
      const hasMissed = await this.#page.evaluate('hasPressMissed?.()').catch(() => false)
      if (hasMissed) throw new NotYet(`The ${role} "${name}" moved away from the mouse`)
      return { element, point }
    })
  }

  async #clickAt({ x, y }: Point, button: 'left' | 'right', clickCount: number): Promise<void> {
    const press = { x, y, button, clickCount }
    const events = [
      { type: 'mouseMoved', x, y },
      { type: 'mousePressed', ...press },
      { type: 'mouseReleased', ...press },
    ]
    await Promise.all(events.map(event => this.#page.send('Input.dispatchMouseEvent', event)))
  }

  async #element(role: string, name: string): Promise<AccessibleElement> {
    const all = await accessibleElements(this.#page, await this.#find(), role)
    const named = all.filter(one => plain(one.name) === plain(name))
    return only(named, `${role} "${name}" among: ${listed(all.map(one => plain(one.name)))}`)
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

const listed = (names: readonly string[]): string =>
  names.map(name => `"${name.replaceAll('\n', ' ').slice(0, 60)}"`).join(', ') || 'none'

/** Strips bidi control characters and collapses whitespace, for comparing texts. */
const plain = (text: string): string =>
  text
    .replace(/[\u061c\u200e\u200f\u202a-\u202e\u2066-\u2069]/g, '')
    .replace(/[^\S\n]+/g, ' ')
    .trim()
