/*
 * Shows the list of sections that the user may see and, beside it, the chosen one. Loading, saving
 * and their messages belong to useSettings, which stays mounted with the page, so the drafts
 * outlive a change of section; the page itself only keeps which section is chosen. A section's
 * panel is shown at once, while its form waits until the drafts have been loaded.
 */
import { useEffect, useState } from 'react'
import { isWebClient } from '#bridge/is-web-client.ts'
import type { AuthenticatedUser } from '#contract/access.ts'
import { Alert } from '#renderer/ui/alert.tsx'
import { ChoiceList } from '#renderer/ui/choice-buttons.tsx'
import { useT } from '#renderer/ui/language.ts'
import { Loaded } from '#renderer/ui/loaded.tsx'
import { ListCard, Page, PageHeader } from '#renderer/ui/page.tsx'
import { RefreshButton } from '#renderer/ui/refresh-button.tsx'
import { Success } from '#renderer/ui/success.tsx'
import { SecretKeyNotice } from './secret-key-notice.tsx'
import { settings } from './section-labels.ts'
import { SECTION_IDS, SECTIONS, type Section, type SectionId } from './sections.ts'
import { settingsFields } from './settings-labels.ts'
import { useSettings } from './use-settings.ts'
import { useVatNumberRequest } from './vat-number-request.ts'

interface SettingsManagementPageProps {
  readonly actor: AuthenticatedUser
  readonly version: string
  readonly onPasswordChanged?: () => Promise<void>
}

export function SettingsManagementPage({ actor, version, onPasswordChanged }: SettingsManagementPageProps) {
  const t = useT()
  // Starts on the company section when the VAT number was asked for. The flag counts for the first
  // render only, so a later change of it doesn't move a page that is already open.
  const [chosen, setChosen] = useState<SectionId>(
    useVatNumberRequest.getState().isAsked ? 'company' : 'appearance',
  )
  // Withdraws the request when the page is left; otherwise later visits would open on the company
  // section as well.
  useEffect(() => () => useVatNumberRequest.setState({ isAsked: false }), [])
  // What remains in page is spread into the form: may, printers, isSaving, send and save.
  const { stored, refresh, notice, error, clearAnswer, ...page } = useSettings(actor)
  // A section that names no permission is visible to everybody. The chosen section is checked as
  // well as the list, because the first one is set without looking at permissions.
  const isVisible = ({ permission }: Section) => !permission || page.may(permission)
  const section: Section = SECTIONS[chosen]
  const { Panel, Form } = section
  return (
    <Page>
      <PageHeader
        overline={t(settingsFields.administration)}
        title={t(settingsFields.settingsTitle)}
        description={t(settings.settingsDesc)}
      >
        <RefreshButton request={refresh} />
      </PageHeader>
      <ListCard>
        <div className="flex max-md:flex-col max-md:overflow-y-auto">
          <ChoiceList
            label={t(settingsFields.settingsTitle)}
            options={SECTION_IDS.filter(id => isVisible(SECTIONS[id])).map(value => ({
              value,
              text: t(SECTIONS[value].label),
            }))}
            value={chosen}
            onValueChange={section => {
              clearAnswer()
              // The section's area has the chosen id as its key, so it is mounted anew: it starts
              // at the top, and state kept inside the old form or panel is gone. Entries in the
              // drafts are not affected.
              setChosen(section)
            }}
            className="max-md:grid max-md:grid-cols-2 max-md:border-b md:w-52 md:border-e lg:w-60"
          />
          <div className="flex min-w-0 grow flex-col">
            {/* above the form, which scrolls: the answer to the button at its end must be seen from there */}
            <div className="flex flex-col gap-2 px-5 pt-5 empty:hidden max-md:sticky max-md:top-0 max-md:z-20">
              {!isWebClient && page.may('permissions.assign') && <SecretKeyNotice />}
              {error && <Alert>{error}</Alert>}
              {notice && <Success>{t(notice)}</Success>}
            </div>
            <div key={chosen} className="flex min-h-0 grow flex-col gap-4 p-5 md:overflow-y-auto">
              {isVisible(section) && (
                <>
                  {section.title && <h2 className="text-large font-semibold">{t(section.title)}</h2>}
                  {Panel && <Panel actor={actor} version={version} />}
                  {Form && (
                    <Loaded request={stored} label={t(settings.loadingSettings)} className="shrink-0">
                      {forms => (
                        <Form
                          {...page}
                          forms={forms}
                          reload={stored.reload}
                          onPasswordChanged={onPasswordChanged}
                        />
                      )}
                    </Loaded>
                  )}
                </>
              )}
            </div>
          </div>
        </div>
      </ListCard>
    </Page>
  )
}
