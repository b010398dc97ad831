import { useStore } from 'zustand'
import { Alert } from '#renderer/ui/alert.tsx'
import { Button } from '#renderer/ui/button.tsx'
import { type Label, useT } from '#renderer/ui/language.ts'
import { dismissNotices, noticeStore } from './notices.ts'

interface NoticeListProps {
  /** Of the button that dismisses them all. */
  readonly buttonText: Label
  readonly onDismiss?: () => void
}

/** One row for each text, with all that it is about. Many of them scroll, so that the cart keeps its room. */
export function NoticeList({ buttonText, onDismiss }: NoticeListProps) {
  const t = useT()
  const notices = useStore(noticeStore, state => state.notices)
  if (notices.length === 0) return null
  const dismiss = () => {
    dismissNotices()
    onDismiss?.()
  }
  return (
    <div className="flex shrink-0 gap-2 *:first:grow">
      <Alert>
        <ul className="max-h-24 overflow-y-auto">
          {[...Map.groupBy(notices, ({ text }) => t(text))].map(([text, group]) => (
            <li key={text} className="flex flex-wrap gap-x-2.5">
              <span>{text}</span>
              {group.map(({ about }) => (
                <bdi key={about} className="font-semibold">
                  {about}
                </bdi>
              ))}
            </li>
          ))}
        </ul>
      </Alert>
      <Button className="h-12!" onClick={dismiss}>
        {t(buttonText)}
      </Button>
    </div>
  )
}
