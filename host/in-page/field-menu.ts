export type EditCommand = 'Cut' | 'Copy' | 'Paste'

/**
 * A cut, copy and paste menu for text fields, replacing the browser's. The host executes the command, so the
 * page needs no clipboard access. Serialized and run in the bridge's isolated world, so it must not use outer
 * variables.
 */
export function offerFieldMenu(toHost: string): void {
  if (window !== window.top) return
  const world = window as unknown as Record<string, (text: string) => void>
  const ARABIC: Record<EditCommand, string> = { Cut: 'قص', Copy: 'نسخ', Paste: 'لصق' }
  const TEXT_TYPES = ['text', 'search', 'password', 'email', 'tel', 'url', 'number', 'textarea']
  let menu: HTMLElement | undefined
  let choices: HTMLElement[] = []
  let chosen: HTMLElement | undefined

  function open(field: HTMLInputElement | HTMLTextAreaElement, x: number, y: number): void {
    const canCopy = field.type !== 'password' && String(getSelection()) !== ''
    const canWrite = !field.readOnly
    const items = [item('Cut', canCopy && canWrite), item('Copy', canCopy), item('Paste', canWrite)]
    choices = items.filter(({ ariaDisabled }) => ariaDisabled !== 'true')
    menu = Object.assign(document.createElement('div'), { role: 'menu', popover: 'manual' })
    menu.style.cssText = `inset: 0 auto auto 0; margin: 0; padding: 4px; min-width: 9em; font-size: 14px;
      color: CanvasText; background: Canvas; border: 1px solid #8886; border-radius: 8px;
      box-shadow: 0 4px 16px #0003; cursor: default; user-select: none`
    menu.append(...items)
    // outside <body>, which ignores pointer events while a dialog is open
    document.documentElement.append(menu)
    menu.showPopover()
    const { offsetWidth: width, offsetHeight: height } = menu
    const left = document.dir === 'rtl' ? x - width : x
    menu.style.left = `${Math.max(0, Math.min(left, innerWidth - width))}px`
    menu.style.top = `${y + height > innerHeight ? y - height : y}px`
  }

  function item(command: EditCommand, isEnabled: boolean): HTMLElement {
    const element = Object.assign(document.createElement('div'), {
      role: 'menuitem',
      ariaDisabled: String(!isEnabled),
      textContent: document.documentElement.lang.startsWith('ar') ? ARABIC[command] : command,
    })
    element.dataset.command = command
    element.style.cssText = `padding: 8px 12px; border-radius: 4px; opacity: ${isEnabled ? 1 : 0.45}`
    return element
  }

  function choose(next: EventTarget | null | undefined): void {
    chosen = choices.find(choice => choice === next)
    for (const choice of choices) choice.style.background = choice === chosen ? '#8883' : ''
  }

  function runChosen(): void {
    if (!chosen) return
    world[toHost]?.(JSON.stringify({ edit: chosen.dataset.command }))
    close()
  }

  function close(): void {
    menu?.remove()
    menu = chosen = undefined
  }

  /** The field keeps its focus and selection, and a dialog doesn't take the event as a reason to close. */
  function hideFromPage(event: Event): void {
    event.preventDefault()
    event.stopImmediatePropagation()
  }

  function onPointer(event: Event): void {
    if (event.target instanceof Node && menu?.contains(event.target)) {
      hideFromPage(event)
      choose(event.target)
      if (event.type === 'click') runChosen()
    } else if (event.type === 'pointerdown') close()
  }

  function onKey(event: KeyboardEvent): void {
    const at = chosen ? choices.indexOf(chosen) : -1
    if (event.key === 'ArrowDown') choose(choices[(at + 1) % choices.length])
    else if (event.key === 'ArrowUp') choose(choices.at(Math.max(at, 0) - 1))
    else if (event.key === 'Enter' && chosen) runChosen()
    else if (event.key === 'Escape') close()
    else {
      close() // let the key through to the field: it may start a barcode scan
      return
    }
    hideFromPage(event)
  }

  function onContextMenu({ target: field, clientX, clientY }: MouseEvent): void {
    const isField = field instanceof HTMLInputElement || field instanceof HTMLTextAreaElement
    if (!isField || field.disabled || !TEXT_TYPES.includes(field.type)) return
    close()
    field.focus()
    open(field, clientX, clientY)
  }

  // trusted events only: a page script must not read the clipboard by clicking "Paste"
  for (const type of ['pointermove', 'pointerdown', 'mousedown', 'pointerup', 'click'])
    window.addEventListener(type, event => event.isTrusted && onPointer(event), true)
  window.addEventListener('keydown', event => event.isTrusted && menu && onKey(event), true)
  window.addEventListener('contextmenu', event => event.isTrusted && onContextMenu(event), true)
  for (const type of ['blur', 'resize', 'wheel']) window.addEventListener(type, close, true)
}
