import type { AttachedPage } from './attached-page.ts'
import { eventually, NotYet } from './eventually.ts'
import { type Point, placeOf } from './in-page.ts'
import { SELECT_ALL, strike } from './keys.ts'

/** What a frame shows. A `Part` can't enter it, because no script may run there; this looks from outside. */
export class Frame {
  readonly #page: AttachedPage
  readonly #title: string

  constructor(page: AttachedPage, title: string) {
    this.#page = page
    this.#title = title
  }

  get #element(): string {
    return `document.querySelector(${JSON.stringify(`iframe[title="${this.#title}"]`)})`
  }

  /** Clicks the first field or button with this label or text, once it is neither moving nor covered. */
  async click(name: string): Promise<void> {
    const { x, y } = await eventually(async () => {
      const place = await this.#page.evaluate<Point | string>(
        `(${placeInFrame})(${this.#element}, ${JSON.stringify(name)}, ${placeOf})`,
      )
      if (typeof place === 'string') throw new NotYet(`"${name}" in the frame "${this.#title}" ${place}`)
      return place
    })
    for (const type of ['mousePressed', 'mouseReleased'])
      await this.#page.send('Input.dispatchMouseEvent', { type, x, y, button: 'left', clickCount: 1 })
  }

  /** Replaces a field's text, key by key. */
  async type(name: string, text: string): Promise<void> {
    await this.click(name)
    await strike(this.#page, [SELECT_ALL, 'Delete', ...text])
  }

  /** Waits for a text outside the fields. */
  async see(text: string): Promise<void> {
    await this.#look((page, text) => page.body.textContent.includes(text), text, `"${text}" isn't to be seen`)
  }

  /** The texts of the fields, by their labels. Waits for them: the first document gets them after its load. */
  fields(): Promise<Record<string, string>> {
    return this.#look(
      page => {
        const fields = [...page.querySelectorAll('input')]
        return fields.length > 0 && Object.fromEntries(fields.map(one => [one.ariaLabel, one.value]))
      },
      '',
      'There is no field',
    )
  }

  /** Repeats a function on the frame's document until it finds something. It must not use outer variables. */
  #look<Found>(
    look: (page: Document, text: string) => Found | false | undefined,
    text: string,
    missing: string,
  ): Promise<Found> {
    const page = `${this.#element}?.contentDocument`
    const script = `(page => page?.body && (${look})(page, ${JSON.stringify(text)}))(${page})`
    return eventually(async () => {
      const found = await this.#page.evaluate<Found | false | null | undefined>(script)
      if (!found) throw new NotYet(`${missing} in the frame "${this.#title}"`)
      return found
    })
  }
}

/** Serialized and run in the page, so it gets the function that it uses. */
async function placeInFrame(
  frame: HTMLIFrameElement | null,
  name: string,
  placeOf: (element: Element) => Promise<Point | string>,
): Promise<Point | string> {
  const controls = [...(frame?.contentDocument?.querySelectorAll('input, button') ?? [])]
  const nameOf = (control: Element) => control.ariaLabel ?? control.textContent
  const control = controls.find(one => nameOf(one) === name && !one.closest('[inert]'))
  if (!frame || !control) return `isn't there, but: ${controls.map(nameOf).join(', ') || 'nothing'}`
  const place = await placeOf(control)
  if (typeof place === 'string') return place
  const { left, top } = frame.getBoundingClientRect()
  const point = { x: left + frame.clientLeft + place.x, y: top + frame.clientTop + place.y }
  return document.elementFromPoint(point.x, point.y) === frame ? point : 'is covered by the page around it'
}
