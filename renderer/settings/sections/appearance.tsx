/*
 * Offers the choice between light and dark, and a button that switches the language direction.
 * Neither needs a form or a save button: the theme is written straight to the shell store, and the
 * direction goes through toggleDirection. That is why the section is listed as a Panel and takes
 * no props.
 */
import { Languages, Moon, Sun } from 'lucide-react'
import type { ReactNode } from 'react'
import { useShellStore } from '#renderer/shell/shell-store.ts'
import { Button } from '#renderer/ui/button.tsx'
import { ChoiceButtons } from '#renderer/ui/choice-buttons.tsx'
import { type Label, toggleDirection, useT } from '#renderer/ui/language.ts'
import { Card } from '#renderer/ui/page.tsx'
import { settings } from '../section-labels.ts'
import { settingsFields } from '../settings-labels.ts'

/** The preferences of this screen; they take effect at once. */
export function Appearance() {
  const t = useT()
  // Value and setter are selected one by one, so this component does not depend on the other
  // fields of the store.
  const theme = useShellStore(state => state.theme)
  const setTheme = useShellStore(state => state.setTheme)
  return (
    <div className="grid gap-4 sm:grid-cols-2">
      <Preference title={settings.theme}>
        <ChoiceButtons
          label={t(settings.theme)}
          options={[
            { value: 'light', text: t(settings.light), icon: <Sun className="size-4" aria-hidden /> },
            { value: 'dark', text: t(settings.dark), icon: <Moon className="size-4" aria-hidden /> },
          ]}
          value={theme}
          onValueChange={setTheme}
        />
      </Preference>
      <Preference title={settings.languageDirection}>
        <Button onClick={toggleDirection}>
          <Languages aria-hidden />
          {t(settingsFields.switchDirection)}
        </Button>
      </Preference>
    </div>
  )
}

interface PreferenceProps {
  /**
   * An untranslated Label, because Preference calls t itself; the children arrive already
   * translated.
   */
  readonly title: Label
  readonly children: ReactNode
}

/**
 * Gives both preferences the same card and heading, so that a further one needs only a title and
 * its control.
 */
function Preference({ title, children }: PreferenceProps) {
  const t = useT()
  return (
    <Card className="flex flex-col gap-3 p-4">
      <h3 className="font-medium">{t(title)}</h3>
      {children}
    </Card>
  )
}
