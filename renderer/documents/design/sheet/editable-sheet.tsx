import { type RefObject, useLayoutEffect, useRef, useState } from 'react'
import { DocumentFrame } from '../../document-frame.tsx'
import type { FieldKey } from './field-keys.ts'
import { replaceSheet } from './replace-sheet.ts'
import { listenToSheet, mountSheetControls, type SheetOwner, selectPlaceholder } from './sheet-editor.ts'
import type { SheetLayout } from './sheet-layouts.ts'

/** Kept by the panel, because the sheet is unmounted while an error is shown. */
export interface SheetMemory {
  scrollTop: number
  /** A newly added field: it gets the focus after the next rebuild. */
  awaitedField?: FieldKey
}

interface EditableSheetProps {
  readonly title: string
  /** A new object for every rebuild, even if its text is the same. */
  readonly sheet: { readonly html: string }
  readonly layout: SheetLayout
  readonly owner: SheetOwner
  readonly memory: RefObject<SheetMemory>
}

/** A document whose fields can be typed into. The editor works from outside; no script runs in the frame. */
export function EditableSheet({ title, sheet, layout, owner, memory }: EditableSheetProps) {
  const [firstHtml] = useState(sheet.html)
  const [page, setPage] = useState<Document>()
  const latestOwner = useRef(owner)
  latestOwner.current = owner

  useLayoutEffect(() => {
    if (!page) return
    const { scrollTop, awaitedField } = memory.current
    replaceSheet(page, sheet.html, () => mountSheetControls(page, layout, latestOwner.current))
    page.documentElement.scrollTop = scrollTop
    if (awaitedField) focusField(page, awaitedField)
    memory.current.awaitedField = undefined
  }, [page, sheet, layout, memory])

  // together with the first fields: what is typed before would be lost
  useLayoutEffect(() => {
    if (!page) return
    page.addEventListener('scroll', () => {
      memory.current.scrollTop = page.documentElement.scrollTop
    })
    return listenToSheet(page, () => latestOwner.current)
  }, [page, memory])

  return (
    <DocumentFrame title={title} html={firstHtml} onLoad={setPage} className="size-full rounded-medium" />
  )
}

function focusField(page: Document, key: FieldKey): void {
  const field = page.querySelector<HTMLInputElement>(`[data-tkey="${key}"]`)
  const isTypingElsewhere = [document, page].some(({ activeElement }) => activeElement?.matches('input'))
  if (!field || isTypingElsewhere) return
  field.focus()
  selectPlaceholder(field)
}
