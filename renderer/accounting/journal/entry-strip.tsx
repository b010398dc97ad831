/*
 * Draws the heading line of a journal entry with its number, date, source, text, reference and
 * invoice, and offers to reverse it. Reversing only opens a dialog through `books`, while opening
 * or attaching an invoice calls the bridge from here. What is offered depends on the rights in
 * `books`, on the entry itself and on whether the program runs in a browser.
 */
import { FileText, Undo2 } from 'lucide-react'
import { ipcClient } from '#bridge/ipc-client.ts'
import { isWebClient } from '#bridge/is-web-client.ts'
import type { JournalEntrySummary } from '#contract/accounting-results.ts'
import { Badge } from '#renderer/ui/badge.tsx'
import { Button } from '#renderer/ui/button.tsx'
import { CutText } from '#renderer/ui/cut-text.tsx'
import { formatDate } from '#renderer/ui/format-date.ts'
import { useT } from '#renderer/ui/language.ts'
import { accounting } from '../accounting-labels.ts'
import type { Books } from '../books.ts'
import { AttachButton } from '../dialogs/attach-button.tsx'
import { entryText, sourceName } from '../names.ts'

interface EntryStripProps {
  readonly entry: JournalEntrySummary
  readonly books: Books
}

/** What an entry is about, and what can be done with it. */
export function EntryStrip({ entry, books }: EntryStripProps) {
  const t = useT()
  const { number, entryDate, sourceType, reference, reversedById } = entry
  return (
    <div className="flex flex-wrap items-center gap-x-3 gap-y-1">
      <bdi dir="ltr" className="font-semibold tabular-nums">
        #{number}
      </bdi>
      <span className="text-quiet tabular-nums">{formatDate(entryDate)}</span>
      <Badge>{sourceName(sourceType, t)}</Badge>
      <span className="min-w-40 flex-1 wrap-anywhere">
        <bdi>{entryText(entry, t)}</bdi>
      </span>
      {reference && (
        <Badge>
          {t(accounting.ref)}: <bdi>{reference}</bdi>
        </Badge>
      )}
      <Invoice entry={entry} books={books} />
      {reversedById && <Badge tone="warn">{t(accounting.reversed)}</Badge>}
      {books.canPost && entry.canBeReversed && (
        <Button size="small" look="ghost" onClick={() => books.open({ kind: 'reverse', entry })}>
          <Undo2 />
          {t(accounting.reverse)}
        </Button>
      )}
    </div>
  )
}

/** Opens the entry's invoice, or attaches the missing one. A browser can do neither, and only names it. */
function Invoice({ entry: { id: entryId, attachment }, books }: EntryStripProps) {
  const t = useT()
  // The call can succeed and still report that nothing was opened, so the result is checked and a
  // message shown. It goes through books.run and not books.change, as opening a file alters
  // nothing in the books.
  const show = async () => {
    const { opened } = await ipcClient.accounting.openAttachment({ entryId })
    if (!opened) books.showError(t(accounting.notOpened))
  }
  // This check has to come before the others, because the buttons below must not be reached in a
  // browser. An entry without an invoice shows nothing here.
  if (isWebClient)
    return (
      attachment && (
        <Badge>
          <FileText aria-hidden />
          <span className="max-w-40">
            <CutText>{attachment.fileName}</CutText>
          </span>
        </Badge>
      )
    )
  // Opening an existing invoice does not ask for the right to post; only attaching one does,
  // further down.
  if (attachment)
    return (
      <Button size="small" look="ghost" title={attachment.fileName} onClick={() => books.run(show)}>
        <FileText />
        {t(accounting.openInvoice)}
      </Button>
    )
  if (!books.canPost) return null
  // Only an entry without an invoice gets here. Inside onPicked, `attachment` is the file just
  // picked and hides the empty one of the entry.
  return (
    <AttachButton
      label={t(accounting.attach)}
      onPicked={attachment => books.change(() => ipcClient.accounting.attach({ entryId, attachment }))}
      onError={books.showError}
    />
  )
}
