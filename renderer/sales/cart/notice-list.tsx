import { useStore } from 'zustand'
import { Alert } from '#renderer/ui/alert.tsx'
import { Button } from '#renderer/ui/button.tsx'
import { CutText } from '#renderer/ui/cut-text.tsx'
import { type Label, useT } from '#renderer/ui/language.ts'
import { dismissNotices, noticeStore } from './notices.ts'

interface NoticeListProps {
  /** Of the button that dismisses them all. */
  readonly buttonText: Label
  readonly onDismiss?: () => void
}

const notPrinted = { en: 'Not printed:', ar: 'لم تتم الطباعة:' }
const receiptNotPrinted = { en: 'Receipt not printed:', ar: 'لم يُطبع الإيصال:' }
const receiptsNotPrinted = (count: number): Label => ({
  en: `${count} receipts not printed, the last one:`,
  ar: `إيصالات لم تُطبع: ${count}، آخرها`,
})

/** What is still open, the newest first. Many notices scroll, so that the cart keeps its room. */
export function NoticeList({ buttonText, onDismiss }: NoticeListProps) {
  const t = useT()
  const { notices, printFailures } = useStore(noticeStore)
  if (notices.length + printFailures.length === 0) return null
  const dismiss = () => {
    dismissNotices()
    onDismiss?.()
  }
  return (
    // a list that scrolls has no baseline, and would leave an empty line under itself
    <div className="flex shrink-0 gap-2 *:first:min-w-0 *:first:grow *:first:items-center [&_bdi:has(ul)]:align-top">
      <Alert>
        <ul className="max-h-24 overflow-y-auto">
          {[...Map.groupBy(notices.toReversed(), ({ text }) => t(text))].map(([text, group]) => (
            <li key={text}>
              {text}
              {group.map(({ about, times }) => (
                <bdi key={about} className="mx-1.5 inline-block font-semibold">
                  {about}
                  {times.length > 1 && <bdi> ×{times.length}</bdi>}
                </bdi>
              ))}
            </li>
          ))}
        </ul>
        <PrintFailures />
      </Alert>
      <Button className="h-12!" onClick={dismiss}>
        {t(buttonText)}
      </Button>
    </div>
  )
}

/** One line, however many receipts are missing: goods that nobody has paid for matter more. */
function PrintFailures() {
  const t = useT()
  const failures = useStore(noticeStore, state => state.printFailures)
  const receipts = failures.flatMap(({ receipt }) => receipt ?? [])
  const reason = failures.at(-1)?.reason
  if (reason === undefined) return null
  const last = receipts.at(-1)
  const text =
    receipts.length > 1 ? receiptsNotPrinted(receipts.length) : last ? receiptNotPrinted : notPrinted
  return (
    <p className="flex gap-x-2.5 whitespace-nowrap">
      <span>{t(text)}</span>
      {last && <bdi className="font-semibold">{last.invoiceNumber}</bdi>}
      <span className="min-w-0">
        <CutText>{t(reason)}</CutText>
      </span>
    </p>
  )
}
