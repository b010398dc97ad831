/*
 * Draws the frame shared by the pages outside the workspace: a language switch in the corner and a
 * centred card with the app's name, a heading and the page's own content. Callers supply texts
 * that are already translated, while the fixed ones are looked up here. It holds no state; the
 * switch changes the direction for the whole interface, and the texts follow.
 */
import { Database, Languages, ShieldCheck } from 'lucide-react'
import { type ReactNode, useId } from 'react'
import { DeveloperAttribution } from '#renderer/shell/developer-attribution.tsx'
import { Badge } from '#renderer/ui/badge.tsx'
import { Button } from '#renderer/ui/button.tsx'
import { toggleDirection, useT } from '#renderer/ui/language.ts'
import { auth } from './auth-labels.ts'

/**
 * Crossed on purpose: the button names the language it switches to, in that language's own script,
 * so a reader of Arabic can find it while the interface is in English.
 */
const otherLanguage = { en: 'العربية', ar: 'English' }

interface AuthPanelProps {
  readonly eyebrow: string
  readonly title: string
  readonly description: string
  readonly children: ReactNode
}

/** The layout of the pages before the workspace: business choice, first administrator, sign-in. */
export function AuthPanel({ eyebrow, title, description, children }: AuthPanelProps) {
  const t = useT()
  // A generated id ties the main region to its heading without clashing with other ids on the
  // page. The region's name stays the same on each page, and the heading serves as its
  // description.
  const titleId = useId()
  // The inner box is at least as tall as the scrolling one, so a short card is centred and a tall
  // one scrolls. The switch is placed by logical side, so it moves to the other corner in Arabic.
  return (
    <div className="relative h-full overflow-y-auto">
      <Button look="ghost" size="small" className="absolute inset-e-4 top-3" onClick={toggleDirection}>
        <Languages aria-hidden />
        {t(otherLanguage)}
      </Button>
      <div className="flex min-h-full items-center justify-center p-3">
        <main
          aria-label={t(auth.authWorkspace)}
          aria-describedby={titleId}
          className="w-full max-w-lg overflow-hidden rounded-large border bg-raised shadow-high"
        >
          <div className="px-8 py-5">
            <div className="flex items-center gap-3">
              <span className="flex size-10 items-center justify-center rounded-medium bg-accent text-on-accent">
                <Database className="size-5" aria-hidden />
              </span>
              <div className="grow leading-5">
                <p className="font-semibold">{t(auth.appName)}</p>
                <p className="text-small text-quiet">{t(auth.localWorkspace)}</p>
              </div>
              <Badge>
                <ShieldCheck aria-hidden />
                {t(auth.offlineFirst)}
              </Badge>
            </div>
            <p className="mt-5 text-small font-medium text-accent-text">{eyebrow}</p>
            <h1 id={titleId} className="text-title font-semibold">
              {title}
            </h1>
            <p className="mt-1 text-quiet">{description}</p>
            <hr className="my-5" />
            <div className="flex flex-col gap-4">{children}</div>
          </div>
          <footer className="flex min-h-11 items-center justify-center border-t bg-sunken px-8 py-1">
            <DeveloperAttribution />
          </footer>
        </main>
      </div>
    </div>
  )
}
