import { ipcClient } from '#bridge/ipc-client.ts'
import { effectiveTaxRateBps } from '#common/vat.ts'
import { useRequest } from '#renderer/ui/use-request.ts'

/** The shop's VAT rate; the standard rate until the settings load, and for users who may not read them. */
export function useSystemVatBps(mayReadSettings = true): number {
  const settings = useRequest(async () => (mayReadSettings ? ipcClient.settings.get() : undefined), [])
  return effectiveTaxRateBps('S', settings.value?.system.defaultTaxRateBps ?? 0)
}
