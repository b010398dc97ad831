/*
 * Offers the two kinds of business as large buttons and passes the chosen track to the caller,
 * without storing anything itself. The name and description on a button come from the
 * configuration of the mode that its track maps to; the labels here cover just the heading.
 * Progress and errors come back in through the props.
 */
import { Coffee, Store } from 'lucide-react'
import type { BusinessTrack } from '#contract/business-track.ts'
import type { DomainErrorPayload } from '#contract/error-payload.ts'
import { AuthErrorAlert } from '#renderer/access/auth-error-alert.tsx'
import { AuthPanel } from '#renderer/access/auth-panel.tsx'
import { useT } from '#renderer/ui/language.ts'
import { BUSINESS_MODE_CONFIGS, trackToBusinessMode } from './routes.ts'

interface TrackChoicePageProps {
  /**
   * Disables both buttons, so that a second choice can't start while the first is being handled.
   */
  readonly isBusy: boolean
  /**
   * Shown above the buttons, which work again once `isBusy` is false, so a failed choice can be
   * repeated.
   */
  readonly error: DomainErrorPayload | undefined
  readonly onChoose: (track: BusinessTrack) => void
}

/**
 * The order here is the order on screen. `as const` keeps `track` as the exact values that
 * `onChoose` accepts instead of a plain string. `Icon` has a capital because JSX takes a lowercase
 * tag for an HTML element.
 */
const TRACKS = [
  { track: 'retail', Icon: Store },
  { track: 'cafe', Icon: Coffee },
] as const

const labels = {
  welcome: { en: 'Welcome', ar: 'أهلًا بك' },
  title: { en: 'What kind of business is this?', ar: 'ما نوع نشاطك؟' },
  description: {
    en: 'The screens and the invoices follow your choice.',
    ar: 'تتبع الشاشات والفواتير اختيارك.',
  },
}

/** The first-run choice between store and café; the language can be switched here too. */
export function TrackChoicePage({ isBusy, error, onChoose }: TrackChoicePageProps) {
  const t = useT()
  return (
    <AuthPanel eyebrow={t(labels.welcome)} title={t(labels.title)} description={t(labels.description)}>
      <AuthErrorAlert error={error} />
      <div className="grid gap-3">
        {TRACKS.map(({ track, Icon }) => {
          // The name and description are used twice below: as visible text, and split into an
          // accessible name and description, since a screen reader would otherwise take both as
          // one long name.
          const mode = BUSINESS_MODE_CONFIGS[trackToBusinessMode(track)]
          return (
            <button
              key={track}
              type="button"
              aria-label={t(mode.label)}
              aria-description={t(mode.description)}
              disabled={isBusy}
              onClick={() => onChoose(track)}
              className="flex items-center gap-4 rounded-medium border border-edge p-4 text-start transition-colors hover:border-accent hover:bg-accent-soft disabled:opacity-50"
            >
              <Icon className="size-7 shrink-0 text-accent-text" aria-hidden />
              <span>
                <span className="block text-large font-semibold">{t(mode.label)}</span>
                <span className="block text-quiet">{t(mode.description)}</span>
              </span>
            </button>
          )
        })}
      </div>
    </AuthPanel>
  )
}
