/*
 * Collects files to send along with a form, and shows the chosen ones with a button to remove
 * each. The list belongs to the parent; only the error text and a reference to the latest props
 * are kept here. Chosen files are read asynchronously, so `add` reports the reading to the parent
 * first and then appends the result to whatever list is current by then.
 */
import { FileText, Paperclip } from 'lucide-react'
import { useRef, useState } from 'react'
import type { ProcurementAttachmentInput } from '#contract/procurement-attachments.ts'
import { Alert } from '#renderer/ui/alert.tsx'
import { ArabicBlock } from '#renderer/ui/arabic-block.tsx'
import { bringIntoView } from '#renderer/ui/bring-into-view.ts'
import { Button, buttonClasses } from '#renderer/ui/button.tsx'
import { CutText } from '#renderer/ui/cut-text.tsx'
import { FileChooser } from '#renderer/ui/file-chooser.tsx'
import { readAttachments } from './read-attachments.ts'

interface ProcurementAttachmentsProps {
  /** The files to add with the form's request; never those already stored. */
  readonly value: readonly ProcurementAttachmentInput[]
  /**
   * Gets the whole new list each time, not just what was added or removed.
   */
  readonly onChange: (attachments: ProcurementAttachmentInput[]) => void
  /** Gets the files that are being read: the form isn't complete without them. */
  readonly onReading?: (reading: Promise<unknown>) => void
}

const CAPTION = 'مستندات المورد الأصلية (PDF، PNG، JPG، XML)'

/** Picks the supplier's papers that go with a supplier or a purchase. */
export function ProcurementAttachments({ value, onChange, onReading }: ProcurementAttachmentsProps) {
  const [error, setError] = useState<string>()
  // the form may be edited while the files are read
  const latest = useRef({ value, onChange })
  // Set on every render, so that code resuming after an await finds the current list and callback,
  // not those of the render it started in.
  latest.current = { value, onChange }

  async function add(...files: File[]) {
    setError(undefined)
    try {
      // The number of files already held goes along with the new ones.
      const reading = readAttachments(files, value.length)
      // Handed over before the await, so the parent knows of the reading from its start. It is the
      // same promise, so it rejects for the parent too when a file can't be read.
      onReading?.(reading)
      const added = await reading
      // With one file held when reading starts and removed before it ends, only the new files
      // remain; the plain `value` would bring the removed one back. If reading fails this line is
      // skipped, so no file of that choice is added.
      latest.current.onChange([...latest.current.value, ...added])
    } catch (failure) {
      // The fallback text covers both a thrown value that isn't an Error and an Error with an
      // empty message.
      setError((failure instanceof Error && failure.message) || 'تعذر قراءة الملف.')
    }
  }
  function remove(position: number) {
    setError(undefined)
    // Removes by position, so of two equal files just the chosen one goes. toSpliced returns a
    // copy and leaves the parent's array as it is.
    onChange(value.toSpliced(position, 1))
  }
  return (
    <ArabicBlock className="flex flex-col gap-2">
      <div className="flex flex-wrap items-center justify-between gap-2">
        <p className="font-medium">{CAPTION}</p>
        <FileChooser
          multiple
          label={CAPTION}
          accept=".pdf,.png,.jpg,.jpeg,.xml"
          className={buttonClasses({})}
          onChoose={add}
        >
          <Paperclip />
          اختيار ملفات
        </FileChooser>
      </div>
      {value.length > 0 && (
        <ul className="divide-y rounded-medium border">
          {value.map(({ fileName }, position) => (
            // biome-ignore lint/suspicious/noArrayIndexKey: the same file can be held twice
            <li key={position} className="flex items-center gap-2 py-1 ps-3 pe-1">
              <FileText className="size-4 shrink-0 text-quiet" aria-hidden />
              <span className="min-w-0 grow">
                <CutText>{fileName}</CutText>
              </span>
              <Button look="ghost" size="small" onClick={() => remove(position)}>
                إزالة المرفق قبل الحفظ
              </Button>
            </li>
          ))}
        </ul>
      )}
      {error && (
        <div ref={bringIntoView}>
          <Alert>{error}</Alert>
        </div>
      )}
    </ArabicBlock>
  )
}
