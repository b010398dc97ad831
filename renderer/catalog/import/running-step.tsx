/*
 * Shows a running import as a bar, a percentage and the number of rows processed. It stays on
 * screen after a failure too, then without the busy line.
 */
import type { ProductImportProgress } from '#contract/product-import.ts'
import { useT } from '#renderer/ui/language.ts'
import { BusyLine } from '#renderer/ui/loading.tsx'
import { ProgressBar } from '#renderer/ui/progress-bar.tsx'
import { products } from '../product-labels.ts'

/**
 * Fixed to one locale, so the digits and grouping (1,250) are the same on an Arabic screen.
 */
const count = new Intl.NumberFormat('en-GB')

interface RunningStepProps {
  readonly progress: ProductImportProgress
  readonly isBusy: boolean
}

export function RunningStep({ progress: { processed, total }, isBusy }: RunningStepProps) {
  const t = useT()
  // 250 of 1,000 rows gives 25. A total of 0 gives 0 instead of NaN, and the cap keeps the bar
  // within its range.
  const percent = total ? Math.min(100, Math.round((processed / total) * 100)) : 0
  return (
    <div className="my-auto flex flex-col gap-3">
      {isBusy && <BusyLine>{t(products.importingProducts)}</BusyLine>}
      <ProgressBar label={t(products.importingProducts)} percent={percent} />
      <p className="text-center text-quiet tabular-nums">
        {t(products.processedRows)}:{' '}
        <bdi dir="ltr">
          {count.format(processed)} / {count.format(total)} ({percent}%)
        </bdi>
      </p>
    </div>
  )
}
