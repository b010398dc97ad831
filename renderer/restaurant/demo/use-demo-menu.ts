/*
 * Gives a component what it needs to seed the demo menu: the action, a busy flag, an error and a
 * message. The state holds a label with its numbers, not a finished text, so the message follows
 * the current language.
 */
import { useState } from 'react'
import { fill, type Label, useT } from '#renderer/ui/language.ts'
import { useAction } from '#renderer/ui/use-action.ts'
import { renderDemoDishImage } from './demo-dish-image.ts'
import { seedDemoMenu } from './seed-demo-menu.ts'

const labels = {
  progress: { en: 'Seeding demo items... {count}/{total}', ar: 'جارٍ إضافة الأصناف... {count}/{total}' },
  added: { en: 'Added {count} demo items', ar: 'تمت إضافة {count} صنف تجريبي بنجاح' },
  alreadyThere: { en: 'Demo items already exist', ar: 'الأصناف التجريبية موجودة مسبقاً' },
} satisfies Record<string, Label>

/** Seeds the demo menu, and reports its progress. */
export function useDemoMenu(reload: () => Promise<void>) {
  const t = useT()
  const { isBusy, error, run } = useAction()
  const [report, setReport] = useState<{ label: Label; count: number; total?: number }>()

  const seed = () =>
    run(async () => {
      setReport(undefined)
      const { created } = await seedDemoMenu({
        pictureOf: renderDemoDishImage,
        onProgress: (count, total) => setReport({ label: labels.progress, count, total }),
      }).finally(reload) // what was created before a failure stays, so it must show
      // Reached when both the seed and the reload have succeeded; a failure leaves the last
      // progress in report.
      setReport({ label: created > 0 ? labels.added : labels.alreadyThere, count: created })
    })
  // An error hides that progress, which would otherwise look like a seed still running.
  const message = report && !error && fill(t(report.label), { count: report.count, total: report.total })
  return { seed, isBusy, error: error?.message, message }
}
