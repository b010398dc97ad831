import { useState } from 'react'
import { ipcClient } from '#bridge/ipc-client.ts'
import { isWebClient } from '#bridge/is-web-client.ts'
import type { AuthenticatedUser } from '#contract/access.ts'
import { usePermissions } from '#renderer/access/use-permissions.ts'
import { showBranch } from '#renderer/shell/show-branch.ts'
import { type Label, useDirection } from '#renderer/ui/language.ts'
import { useAction } from '#renderer/ui/use-action.ts'
import { useRequest } from '#renderer/ui/use-request.ts'
import { useSent } from '#renderer/ui/use-sent.ts'
import {
  asStored,
  formsOver,
  NO_PASSWORDS,
  type SettingsDrafts,
  type SettingsForms,
  type StoredDrafts,
  storedDrafts,
} from './settings-drafts.ts'

/**
 * All forms are loaded together, and keep their entries while the user looks at other sections. Until a load has
 * succeeded there are none: saving blank ones would overwrite what is stored.
 */
export function useSettings(actor: AuthenticatedUser) {
  const { may } = usePermissions(actor)
  const [loaded, setLoaded] = useState<SettingsForms>()
  const { sent, sending, forget } = useSent<StoredDrafts>()
  const [notice, setNotice] = useState<Label>()
  const saving = useAction()
  const direction = useDirection()
  const mayPrint = may('printing.read')

  async function read() {
    const [summary, config] = await Promise.all([
      ipcClient.settings.get(),
      mayPrint ? ipcClient.printing.getConfig() : undefined,
    ])
    showBranch(summary.branch)
    return storedDrafts(summary, config)
  }
  const load = useRequest(async () => {
    saving.clearError()
    const opened = await read()
    forget()
    setLoaded(loaded => ({ opened, drafts: { passwords: NO_PASSWORDS, ...loaded?.drafts, ...opened } }))
  }, [direction])
  // apart, because the settings can be edited where no printers can be listed: in a browser, or without a spooler
  const printers = useRequest(
    async () => (mayPrint && !isWebClient ? ipcClient.printing.listPrinters() : []),
    [direction],
  )

  const formOf = <Key extends keyof SettingsDrafts>(drafts: SettingsDrafts, key: Key) => ({
    draft: drafts[key],
    onChange: (draft: SettingsDrafts[Key]) =>
      setLoaded(loaded => loaded && { ...loaded, drafts: { ...loaded.drafts, [key]: draft } }),
  })
  const drafts = loaded?.drafts
  const forms = drafts && {
    documents: formOf(drafts, 'documents'),
    branch: formOf(drafts, 'branch'),
    system: formOf(drafts, 'system'),
    invoice: formOf(drafts, 'invoice'),
    passwords: formOf(drafts, 'passwords'),
  }
  /** Brings the forms up to what is stored by now; what the user has changed stays. */
  async function takeIn(loaded: SettingsForms): Promise<SettingsForms> {
    const stored = await read()
    forget()
    setLoaded(loaded => loaded && formsOver(loaded, sent, stored))
    return formsOver(loaded, sent, stored)
  }
  /** Only one form is sent at a time; what follows its request counts as a part of it. */
  async function send(request: () => Promise<unknown>, saved: Label, follow?: () => Promise<unknown>) {
    // its answer is older than this save: it would bring the old entries back, and the next save store them
    if (load.isBusy) return
    await saving.run(async () => {
      load.clearError()
      setNotice(undefined)
      await request()
      setNotice(saved)
      await follow?.()
    })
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
    send,
    /** For a form that was loaded: others may have changed since what the user has left alone. */
    save: async (
      section: keyof StoredDrafts,
      update: (drafts: SettingsDrafts) => Promise<unknown>,
      saved: Label,
      follow?: () => Promise<void>,
    ) => {
      if (!loaded) return
      const request = async () => {
        const pressed = { ...loaded, drafts: asStored(loaded.drafts) }
        setLoaded(pressed)
        const { opened, drafts } = await takeIn(pressed)
        // what other sections hold has not been sent
        await sending({ ...opened, [section]: drafts[section] }, update(drafts))
      }
      await send(request, saved, follow ?? (() => takeIn(loaded)))
    },
  }
}
