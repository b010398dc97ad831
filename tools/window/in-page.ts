// These functions are serialized and run in the page, so they must not use outer variables.

export interface Point {
  readonly x: number
  readonly y: number
}

/** The point to click on the element, or the reason why it can't be clicked yet. */
export async function placeOf(element: Element): Promise<Point | string> {
  const page = element.ownerDocument
  const { innerWidth, innerHeight } = page.defaultView ?? window
  const frame = () => new Promise(resolve => requestAnimationFrame(resolve))
  const corners = ({ left, top, width, height }: DOMRect) => [left, top, width, height].join()
  /** Checks ancestors too: a scroll container can clip an element that is inside the viewport. */
  const isInSight = ({ left, top, right, bottom }: DOMRect) => {
    for (let place = element.parentElement; place; place = place.parentElement) {
      if (getComputedStyle(place).overflow === 'visible') continue
      const edges = place.getBoundingClientRect()
      if (left < edges.left || top < edges.top || right > edges.right || bottom > edges.bottom) return false
    }
    return left >= 0 && top >= 0 && right <= innerWidth && bottom <= innerHeight
  }

  if (!isInSight(element.getBoundingClientRect()))
    element.scrollIntoView({ block: 'center', inline: 'nearest', behavior: 'instant' })
  const before = corners(element.getBoundingClientRect())
  await frame()
  await frame()
  if (corners(element.getBoundingClientRect()) !== before) return 'is moving'

  // use the first line's box: the centre of a wrapped link can miss it
  const box = element.getClientRects()[0]
  if (!box?.width || !box.height) return 'has no size'
  const point = { x: box.left + box.width / 2, y: box.top + box.height / 2 }
  const hit = page.elementFromPoint(point.x, point.y)
  if (!hit) return 'is outside the window'
  const isHit = element.contains(hit) || hit.closest('label')?.control === element
  return isHit ? point : `is covered by <${hit.localName} class="${hit.getAttribute('class') ?? ''}">`
}

declare global {
  /** Says whether the press that was aimed at an element has hit another. */
  var hasPressMissed: (() => boolean) | undefined
}

/** Keeps the next press of the mouse from whatever may have come between it and this element by then. */
export function aimAt(element: Element): void {
  let hasMissed = false
  const events = ['pointerdown', 'mousedown', 'pointerup', 'mouseup', 'click', 'auxclick', 'contextmenu']
  const letThrough = (event: Event) => {
    if (event.type === 'pointerdown' && event.target instanceof Element)
      hasMissed = !element.contains(event.target) && event.target.closest('label')?.control !== element
    if (!hasMissed) return
    event.preventDefault()
    event.stopImmediatePropagation()
  }
  for (const type of events) addEventListener(type, letThrough, true)
  globalThis.hasPressMissed = () => {
    for (const type of events) removeEventListener(type, letThrough, true)
    return hasMissed
  }
}

/** The visible text in this element, line by line, including the values of fields. */
export function textIn(part: Element): string {
  /** Detects screen-reader-only text, which is clipped to one pixel. */
  function isCutOff(element: Element): boolean {
    for (let box: Element | null = element; box; box = box.parentElement) {
      const { width, height } = box.getBoundingClientRect()
      if ((width <= 1 || height <= 1) && getComputedStyle(box).overflow !== 'visible') return true
    }
    return false
  }
  function lineOf(element: Element): Element {
    const { parentElement } = element
    return parentElement && getComputedStyle(element).display.startsWith('inline')
      ? lineOf(parentElement)
      : element
  }
  function ownText(node: Node): string {
    if (node instanceof Text) return node.data.replace(/\s+/g, ' ')
    if (node instanceof HTMLSelectElement) return node.selectedOptions[0]?.text ?? ''
    const isField =
      node instanceof HTMLTextAreaElement ||
      (node instanceof HTMLInputElement && !/^(password|checkbox|radio)$/.test(node.type))
    return isField ? node.value || node.placeholder : ''
  }

  const nodes = document.createTreeWalker(part, NodeFilter.SHOW_TEXT | NodeFilter.SHOW_ELEMENT)
  let text = ''
  let line: Element | undefined
  for (let node: Node | null = nodes.currentNode; node; node = nodes.nextNode()) {
    const own = ownText(node)
    const element = node instanceof Element ? node : node.parentElement
    if (!own || !element) continue
    if (!element.checkVisibility({ opacityProperty: true, visibilityProperty: true }) || isCutOff(element))
      continue
    const itsLine = lineOf(element)
    text += line === itsLine ? own : `\n${own}`
    line = itsLine
  }
  return text
}
