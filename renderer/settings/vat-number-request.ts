import { create } from 'zustand'
import { useShellStore } from '#renderer/shell/shell-store.ts'

/** Whether the settings page has been opened to enter the shop's VAT number. */
export const useVatNumberRequest = create(() => ({ isAsked: false }))

export function askForVatNumber(): void {
  useVatNumberRequest.setState({ isAsked: true })
  useShellStore.getState().setCurrentRouteId('settings')
}
