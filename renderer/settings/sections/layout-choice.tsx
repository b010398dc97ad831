/*
 * Offers the layouts listed in the template schema as a group of radio buttons. The choice is held
 * by the caller: value decides which button is checked, and a click only reports the layout
 * through onValueChange.
 */
import { type TemplateLayout, templateLayoutSchema } from '#contract/business-track.ts'
import { useT } from '#renderer/ui/language.ts'
import { settings } from '../section-labels.ts'

/**
 * Keyed by the schema's own option values, because the buttons look up their text with
 * NAMES[layout]. A layout added to the schema needs an entry here too, or it has no label to
 * translate.
 */
const NAMES = { retail: settings.retailLayout, cafe: settings.cafeLayout } as const

interface LayoutChoiceProps {
  readonly value: TemplateLayout
  readonly onValueChange: (layout: TemplateLayout) => void
}

/** The look of the branch's invoices. */
export function LayoutChoice({ value, onValueChange }: LayoutChoiceProps) {
  const t = useT()
  return (
    <div className="col-span-full">
      <p className="mb-1.5 font-medium">{t(settings.visualLayout)}</p>
      <div
        role="radiogroup"
        aria-label={t(settings.layoutGroup)}
        className="grid gap-x-5 gap-y-2 sm:grid-cols-2"
      >
        {templateLayoutSchema.options.map(layout => (
          <label
            key={layout}
            className="flex items-center gap-2.5 rounded-small border border-edge px-3 py-2 transition-colors hover:border-quiet has-checked:border-accent has-checked:bg-accent-soft has-checked:font-medium has-checked:text-accent-text"
          >
            <input
              type="radio"
              name="template-layout"
              className="size-4 shrink-0 accent-accent"
              checked={layout === value}
              onChange={() => onValueChange(layout)}
            />
            {t(NAMES[layout])}
          </label>
        ))}
      </div>
      <p className="mt-1.5 text-small text-quiet">{t(settings.layoutHint)}</p>
    </div>
  )
}
