/*
 * Edits the company profile, which is part of the documents draft and is saved through the
 * printing service. The section can be seen with printing.read, but without printing.manage the
 * form is read-only. Both tax numbers are checked while they are typed, and the messages appear at
 * their fields.
 */
import { ipcClient } from '#bridge/ipc-client.ts'
import { isValidVatNumber } from '#common/buyer-vat.ts'
import { formMessages } from '#contract/messages/form-messages.ts'
import { printingMessages } from '#contract/messages/printing-messages.ts'
import { companyUpdateOf } from '#renderer/documents/settings-draft.ts'
import { common } from '#renderer/ui/common-labels.ts'
import { DraftField } from '#renderer/ui/draft-field.tsx'
import { settings } from '../section-labels.ts'
import type { FormProps } from '../section-props.ts'
import type { SettingsDrafts } from '../settings-drafts.ts'
import { useVatNumberRequest } from '../vat-number-request.ts'
import { SettingsForm } from './settings-form.tsx'

export function Company({ forms: { documents: form }, may, save, isSaving }: FormProps) {
  // True when another part of the application sent the user here for the VAT number; the field
  // then takes the focus.
  const isAsked = useVatNumberRequest(request => request.isAsked)
  const { vatNumber, taxId } = form.draft
  // An empty number is not wrong, so a company without one sees no error. The tax id is checked
  // only while the VAT number is blank: with a VAT number filled in, a tax id in another format
  // raises no message.
  const isWrong = (number: string) => number !== '' && !isValidVatNumber(number)
  // Reads the drafts that save passes in, and companyUpdateOf makes the company's update out of
  // the documents draft, which is not sent as it stands.
  const update = ({ documents }: SettingsDrafts) =>
    ipcClient.printing.updateCompany(companyUpdateOf(documents))
  return (
    <SettingsForm
      submitLabel={settings.saveCompany}
      isSaving={isSaving}
      isReadOnly={!may('printing.manage')}
      onSubmit={() => save('documents', update, settings.companyProfileSaved)}
    >
      <DraftField {...form} name="name" label={settings.displayName} maxLength={120} isRequired />
      <DraftField {...form} name="legalName" label={settings.legalName} maxLength={160} />
      <DraftField {...form} name="address" label={common.address} maxLength={240} isWide />
      <DraftField {...form} name="phone" label={common.phone} maxLength={32} isLatin />
      <DraftField {...form} name="email" label={common.email} maxLength={254} isLatin />
      <DraftField
        {...form}
        name="taxId"
        label={settings.taxId}
        error={!vatNumber.trim() && isWrong(taxId) && printingMessages.taxIdWrong}
        maxLength={64}
        isLatin
      />
      <DraftField
        {...form}
        name="vatNumber"
        label={settings.vatNumber}
        hint={settings.vatNumberHint}
        error={isWrong(vatNumber) && formMessages.vatNumber}
        autoFocus={isAsked}
        maxLength={32}
        isLatin
      />
      <DraftField {...form} name="crNumber" label={settings.crNumber} maxLength={32} isLatin />
      <DraftField {...form} name="postalCode" label={settings.postalCode} maxLength={16} isLatin />
      <DraftField {...form} name="footerText" label={settings.receiptFooter} maxLength={240} isWide />
    </SettingsForm>
  )
}
