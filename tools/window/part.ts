import type { AttachedPage, ElementId } from './attached-page.ts'
import { eventually, NotYet } from './eventually.ts'
import { placeOf, textIn } from './in-page.ts'
import { strike } from './keys.ts'

/** A part of a page, and what a person does in it. Everything waits until it can be done. */
export class Part {
  readonly #page: AttachedPage
  readonly #find: () => Promise<ElementId>

  constructor(page: AttachedPage, find: () => Promise<ElementId>) {
    this.#page = page
    this.#find = find
  }

  /** The part of this accessible role that holds the text, such as one row of a table. */
  within(role: string, text: string): Part {
    return new Part(this.#page, async () => {
      const holding: ElementId[] = []
      for (const { element } of await this.#all(role)) {
        const id = await element()
        if ((await this.#textOf(id)).includes(plain(text))) holding.push(id)
      }
      return only(holding, `${role} with "${text}"`)
    })
  }

  /** Presses the element of this accessible role and name as soon as nothing is in the way. */
  async click(role: string, name: string): Promise<void> {
    const { x, y } = await eventually(async () => {
      const place = await this.#page.callOn(await this.#enabled(role, name), placeOf)
      if (typeof place === 'string') throw new NotYet(`The ${role} "${name}" ${place}`)
      return place
    })
    const press = { x, y, button: 'left', clickCount: 1 }
    for (const event of [
      { type: 'mouseMoved', x, y },
      { type: 'mousePressed', ...press },
      { type: 'mouseReleased', ...press },
    ])
      await this.#page.send('Input.dispatchMouseEvent', event)
  }

  /** Types the text in place of what the field holds. */
  async type(role: string, name: string, text: string): Promise<void> {
    await this.click(role, name)
    await strike(this.#page, ['Control+a', 'Delete', ...text])
  }

  /** Opens a list and presses one of its options. */
  async choose(role: string, name: string, option: string): Promise<void> {
    await this.click(role, name)
    await this.click('option', option)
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

  async #textOf(element: ElementId): Promise<string> {
    return plain(await this.#page.callOn(element, textIn))
  }

  async #enabled(role: string, name: string): Promise<ElementId> {
    const all = await this.#all(role)
    const named = all.filter(one => one.name === plain(name))
    const others = all.map(one => `"${one.name}"`).join(', ')
    const { isDisabled, element } = only(named, `${role} "${name}" (there are: ${others || 'none'})`)
    if (isDisabled) throw new NotYet(`The ${role} "${name}" is disabled`)
    return await element()
  }

  async #all(role: string) {
    const query = { objectId: await this.#find(), role }
    const { nodes } = await this.#page.send<{ nodes: AccessibleNode[] }>('Accessibility.queryAXTree', query)
    return nodes
      .filter(({ ignored }) => !ignored)
      .map(({ name, properties, backendDOMNodeId: backendNodeId }) => ({
        name: plain(name?.value ?? ''),
        isDisabled: properties?.some(({ name, value }) => name === 'disabled' && value.value === true),
        element: async () => {
          const { object } = await this.#page.send<{ object: { objectId: ElementId } }>('DOM.resolveNode', {
            backendNodeId,
          })
          return object.objectId
        },
      }))
  }
}

function only<Value>(found: readonly Value[], what: string): Value {
  const [first, second] = found
  if (first === undefined) throw new NotYet(`There is no ${what}`)
  if (second !== undefined) throw new NotYet(`There are ${found.length} times ${what}: look within a part`)
  return first
}

/** Without what nobody sees: the marks of writing direction, and how wide or hard a space is. */
const plain = (text: string): string =>
  text
    .replace(/[\u061c\u200e\u200f\u202a-\u202e\u2066-\u2069]/g, '')
    .replace(/[^\S\n]+/g, ' ')
    .trim()

interface AccessibleNode {
  ignored: boolean
  name?: { value: string }
  properties?: { name: string; value: { value: unknown } }[]
  backendDOMNodeId: number
}
