import { useState } from 'react'
import { ipcClient } from '#bridge/ipc-client.ts'
import { isWebClient } from '#bridge/is-web-client.ts'
import type { AuthenticatedUser } from '#contract/access.ts'
import { usePermissions } from '#renderer/access/use-permissions.ts'
import { showBranch } from '#renderer/shell/show-branch.ts'
import { type Label, useDirection } from '#renderer/ui/language.ts'
import { useAction } from '#renderer/ui/use-action.ts'
import { useRequest } from '#renderer/ui/use-request.ts'
import { NO_PASSWORDS, type SettingsDrafts, storedDrafts } from './settings-drafts.ts'

/**
 * All forms are loaded together, and keep their entries while the user looks at other sections. Until a load has
 * succeeded there are none: saving blank ones would overwrite what is stored.
 */
export function useSettings(actor: AuthenticatedUser) {
  const { may } = usePermissions(actor)
  const [drafts, setDrafts] = useState<SettingsDrafts>()
  const [notice, setNotice] = useState<Label>()
  const saving = useAction()
  const direction = useDirection()
  const mayPrint = may('printing.read')
  const load = useRequest(async () => {
    saving.clearError()
    const [summary, config] = await Promise.all([
      ipcClient.settings.get(),
      mayPrint ? ipcClient.printing.getConfig() : undefined,
    ])
    showBranch(summary.branch)
    setDrafts(drafts => ({ passwords: NO_PASSWORDS, ...drafts, ...storedDrafts(summary, config) }))
  }, [direction])
  // apart, because the settings can be edited where no printers can be listed: in a browser, or without a spooler
  const printers = useRequest(
    async () => (mayPrint && !isWebClient ? ipcClient.printing.listPrinters() : []),
    [direction],
  )

  const formOf = <Key extends keyof SettingsDrafts>(drafts: SettingsDrafts, key: Key) => ({
    draft: drafts[key],
    onChange: (draft: SettingsDrafts[Key]) => setDrafts(drafts => drafts && { ...drafts, [key]: draft }),
  })
  const forms = drafts && {
    documents: formOf(drafts, 'documents'),
    branch: formOf(drafts, 'branch'),
    system: formOf(drafts, 'system'),
    invoice: formOf(drafts, 'invoice'),
    passwords: formOf(drafts, 'passwords'),
  }
  return {
    may,
    stored: { ...load, value: forms },
    printers,
    refresh: {
      isBusy: load.isBusy,
      reload: async () => void (await Promise.all([load.reload(), printers.reload()])),
    },
    notice,
    error: saving.error?.message ?? load.error,
    /** The last save's answer says nothing about another section. */
    clearAnswer: () => {
      setNotice(undefined)
      saving.clearError()
    },
    isSaving: saving.isBusy,
    /** Only one form is saved at a time; what follows its request counts as a part of it. */
    save: async (send: () => Promise<unknown>, saved: Label, follow?: () => Promise<void>) => {
      // its answer is older than this save: it would bring the old entries back, and the next save store them
      if (load.isBusy) return
      await saving.run(async () => {
        load.clearError()
        setNotice(undefined)
        await send()
        setNotice(saved)
        await follow?.()
      })
    },
  }
}
