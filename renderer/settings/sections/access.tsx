/*
 * Explains where users are managed and leads there, rather than editing them within the settings.
 * The actor is passed to useShellNavigation, whose navigate opens the users screen. The icon is
 * mirrored in right-to-left layouts, so that its arrow points outwards.
 */
import { ExternalLink } from 'lucide-react'
import { useShellNavigation } from '#renderer/shell/use-shell-navigation.ts'
import { Button } from '#renderer/ui/button.tsx'
import { useT } from '#renderer/ui/language.ts'
import { settings } from '../section-labels.ts'
import type { PanelProps } from '../section-props.ts'

export function Access({ actor }: PanelProps) {
  const t = useT()
  const { navigate } = useShellNavigation(actor)
  return (
    <div className="flex flex-col items-start gap-4">
      <p className="text-quiet">{t(settings.manageUsersDesc)}</p>
      <Button onClick={() => navigate('users')}>
        <ExternalLink className="rtl:-scale-x-100" aria-hidden />
        {t(settings.openUsers)}
      </Button>
    </div>
  )
}
