/*
 * Edits the details of the branch and, outside the web client, offers the change to the other
 * business below the form. All fields share the branch draft, and one submit sends them together
 * through save. The answer of the service then goes to showBranch. Business stands outside the
 * form because it acts on its own and is not part of what the submit button saves.
 */
import { ipcClient } from '#bridge/ipc-client.ts'
import { isWebClient } from '#bridge/is-web-client.ts'
import { showBranch } from '#renderer/shell/show-branch.ts'
import { common } from '#renderer/ui/common-labels.ts'
import { DraftField } from '#renderer/ui/draft-field.tsx'
import { Field } from '#renderer/ui/field.tsx'
import { useT } from '#renderer/ui/language.ts'
import { Select } from '#renderer/ui/select.tsx'
import { settings } from '../section-labels.ts'
import type { FormProps } from '../section-props.ts'
import { branchUpdateOf, type SettingsDrafts } from '../settings-drafts.ts'
import { Business } from './business.tsx'
import { LayoutChoice } from './layout-choice.tsx'
import { SettingsForm } from './settings-form.tsx'

export function Branch({ forms: { branch: form }, save, isSaving }: FormProps) {
  const t = useT()
  // The layout and the service charge are not DraftFields, so they build the new draft themselves.
  // Each copies the present draft first; without that, choosing a layout would drop the name and
  // address typed so far.
  const { draft, onChange } = form
  // Passes on what the service returned and not the draft, so the shell shows the branch as it was
  // stored. When the update rejects, showBranch is not called and the shell keeps the branch it
  // had.
  const update = async ({ branch }: SettingsDrafts) =>
    showBranch(await ipcClient.settings.updateBranch(branchUpdateOf(branch)))
  return (
    <div className="flex flex-col gap-5">
      <SettingsForm
        submitLabel={settings.saveBranch}
        isSaving={isSaving}
        onSubmit={() => save('branch', update, settings.branchSettingsSaved)}
      >
        <DraftField {...form} name="name" label={settings.branchName} maxLength={120} isRequired />
        <DraftField {...form} name="code" label={settings.branchCode} maxLength={32} isRequired isLatin />
        <DraftField {...form} name="address" label={common.address} maxLength={240} isWide />
        <DraftField {...form} name="phone" label={common.phone} maxLength={40} isLatin />
        <DraftField {...form} name="email" label={common.email} maxLength={254} isLatin />
        <LayoutChoice
          value={draft.templateLayout}
          onValueChange={templateLayout => onChange({ ...draft, templateLayout })}
        />
        <DraftField {...form} name="returnPolicy" label={settings.returnPolicy} maxLength={500} isWide />
        <Field label={t(settings.serviceChargePolicy)}>
          {control => (
            <Select
              {...control}
              options={[
                { value: 'before_tax', text: t(settings.beforeTax) },
                { value: 'after_tax', text: t(settings.afterTax) },
              ]}
              value={draft.serviceChargePolicy}
              onValueChange={serviceChargePolicy => onChange({ ...draft, serviceChargePolicy })}
            />
          )}
        </Field>
      </SettingsForm>
      {/* a hosted shop has one business only */}
      {!isWebClient && <Business />}
    </div>
  )
}
