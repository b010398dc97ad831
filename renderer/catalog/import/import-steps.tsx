/*
 * Shows the import's progress as four steps, derived entirely from the current stage name.
 */
import { classes } from '#renderer/ui/classes.ts'
import { common } from '#renderer/ui/common-labels.ts'
import { useT } from '#renderer/ui/language.ts'
import type { ImportStage } from './use-product-import.ts'

/**
 * Five stages share four steps, as `importing` and `done` both belong to the last. A stage missing
 * from every `of` would highlight nothing.
 */
const STEPS = [
  { label: { en: 'File', ar: 'الملف' }, of: ['file'] },
  { label: { en: 'Columns', ar: 'الأعمدة' }, of: ['mapping'] },
  { label: common.preview, of: ['preview'] },
  { label: { en: 'Import', ar: 'الاستيراد' }, of: ['importing', 'done'] },
]

/** The wizard's step indicator. */
export function ImportSteps({ step }: Pick<ImportStage, 'step'>) {
  const t = useT()
  // For `importing` this is 3, so all four steps get the accent border but only the last one
  // `aria-current`.
  const current = STEPS.findIndex(({ of }) => of.includes(step))
  return (
    <ol className="flex gap-2 text-small">
      {STEPS.map(({ label, of }, index) => (
        <li
          key={of[0]}
          aria-current={index === current ? 'step' : undefined}
          className={classes(
            'flex-1 border-t-3 pt-1.5',
            index <= current ? 'border-accent' : 'border-line',
            index === current ? 'font-medium text-ink' : 'text-quiet',
          )}
        >
          {t(label)}
        </li>
      ))}
    </ol>
  )
}
