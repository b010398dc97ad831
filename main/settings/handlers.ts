/*
 * Binds the request channels of the settings to the services, each with the permission it needs.
 * The handlers hold no logic: they pass on the input and the acting user, and the services do the
 * checks, the transactions and the audit entries.
 */
import type { SettingsSummary } from '#contract/settings.ts'
import { type Handler, handler } from '#main/runtime/index.ts'
import type { SettingsServices } from './services.ts'

export const settingsHandlers = (services: SettingsServices): readonly Handler[] => {
  const { branch, invoice, ownPassword, system, zatca } = services
  // Reads the four parts anew at each call, so a summary requested after a change shows it.
  const getSummary = (): SettingsSummary => ({
    branch: branch.getBranch(),
    system: system.getSystem(),
    invoice: invoice.getInvoice(),
    zatca: zatca.getZatcaConfiguration(),
  })
  return [
    handler('settings:get', 'settings.read', getSummary),
    // no permission: the workspace shows the branch to every user
    handler('settings:get-branch', 'any user', () => branch.getBranch()),
    handler('settings:get-zatca-configuration', 'zatca.view', () => zatca.getZatcaConfiguration()),
    handler('settings:update-branch', 'settings.manage', (input, actor) => branch.updateBranch(input, actor)),
    handler('settings:update-system', 'settings.manage', (input, actor) => system.updateSystem(input, actor)),
    handler('settings:update-invoice', 'settings.manage', (input, actor) =>
      invoice.updateInvoice(input, actor),
    ),

    handler('auth:change-password', 'any user', (input, actor) =>
      ownPassword.changeOwnPassword(input, actor),
    ),
  ]
}
