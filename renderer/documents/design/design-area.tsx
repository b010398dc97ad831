import { Suspense } from 'react'
import { common } from '#renderer/ui/common-labels.ts'
import { useT } from '#renderer/ui/language.ts'
import { lazyWithRetry } from '#renderer/ui/lazy-with-retry.ts'
import { BusyLine } from '#renderer/ui/loading.tsx'
import { ListCard } from '#renderer/ui/page.tsx'
import type { TemplateLivePanelProps } from './template-live-panel.tsx'

const panel = lazyWithRetry(async () => (await import('./template-live-panel.tsx')).TemplateLivePanel)

/** Loads the design panel, with the document builders and the QR encoder, when it is first shown. */
export function DesignArea(props: TemplateLivePanelProps) {
  const t = useT()
  const Panel = panel()
  const loading = (
    <ListCard>
      <BusyLine className="late">{t(common.loading)}</BusyLine>
    </ListCard>
  )
  return (
    <Suspense fallback={loading}>
      <Panel {...props} />
    </Suspense>
  )
}
