import type { AttachedPage } from './attached-page.ts'
import { eventually, NotYet } from './eventually.ts'
import type { Point } from './in-page.ts'
import { SELECT_ALL, strike } from './keys.ts'

/** What a frame shows. A `Part` can't enter it, because no script may run there; this looks from outside. */
export class Frame {
  readonly #page: AttachedPage
  readonly #title: string

  constructor(page: AttachedPage, title: string) {
    this.#page = page
    this.#title = title
  }

  /** Clicks the first field or button with this label or text. */
  async click(name: string): Promise<void> {
    const { x, y } = await this.#look(placeInFrame, name, `There is no "${name}" to click`)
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
    const frame = `document.querySelector(${JSON.stringify(`iframe[title="${this.#title}"]`)})`
    const script = `(page => page?.body && (${look})(page, ${JSON.stringify(text)}))(${frame}?.contentDocument)`
    return eventually(async () => {
      const found = await this.#page.evaluate<Found | false | null | undefined>(script)
      if (!found) throw new NotYet(`${missing} in the frame "${this.#title}"`)
      return found
    })
  }
}

function placeInFrame(page: Document, name: string): Point | undefined {
  const controls = [...page.querySelectorAll('input, button')]
  const control = controls.find(one => (one.ariaLabel ?? one.textContent) === name && !one.closest('[inert]'))
  control?.scrollIntoView({ block: 'nearest', behavior: 'instant' })
  const box = control?.getBoundingClientRect()
  const frame = page.defaultView?.frameElement?.getBoundingClientRect()
  if (!box || !frame) return undefined
  return { x: frame.left + box.left + box.width / 2, y: frame.top + box.top + box.height / 2 }
}
