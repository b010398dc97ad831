const FRAME_LIFETIME_MS = 60_000

/** Opens the browser's print dialog for a document, in a hidden frame where none of its scripts run. */
export function printInFrame(html: string): Promise<void> {
  const frame = document.createElement('iframe')
  frame.title = 'طباعة الفاتورة'
  frame.setAttribute('sandbox', 'allow-same-origin allow-modals')
  frame.style.cssText = 'position: fixed; width: 0; height: 0; border: 0'
  frame.srcdoc = html
  const remove = () => frame.remove()
  return new Promise((resolve, reject) => {
    const print = () => {
      try {
        const page = frame.contentWindow
        if (!page) throw new Error('تعذر فتح الطباعة')
        page.addEventListener('afterprint', remove, { once: true })
        page.focus()
        page.print()
        setTimeout(remove, FRAME_LIFETIME_MS) // for browsers that never say when printing has ended
        resolve()
      } catch (failure) {
        remove()
        reject(failure)
      }
    }
    frame.addEventListener('load', print, { once: true })
    document.body.append(frame)
  })
}
