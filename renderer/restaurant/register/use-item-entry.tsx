import { type ReactNode, useState } from 'react'
import { useStore } from 'zustand'
import { createStore } from 'zustand/vanilla'
import { ipcClient } from '#bridge/ipc-client.ts'
import type { ChosenOption } from '#renderer/sales/cart/cart-line.ts'
import { keepNotice } from '#renderer/sales/cart/notices.ts'
import type { LookUps } from '#renderer/sales/cart/use-look-ups.ts'
import { useRegisterScans } from '#renderer/sales/cart/use-missed-scans.ts'
import { register } from '#renderer/sales/register/register-labels.ts'
import { cafeRegister } from './cafe-register-labels.ts'
import { createItemEntry } from './item-entry.ts'
import { ModifierOptionsDialog } from './modifier-options-dialog.tsx'

interface ItemEntryProps {
  /** False while one of the screen's other dialogs is open. */
  readonly isScanning: boolean
  readonly addInTurn: LookUps['addInTurn']
  readonly clearError: () => void
}

/** Outlives the screen, like the look-up that waits for its answer. */
const chooserStore = createStore<{ readonly chooser?: ReactNode }>()(() => ({}))

/** Joins the taps to the scanner and the option chooser. `entry` stays the same, so no tile renders again. */
export function useItemEntry({ isScanning, addInTurn, clearError }: ItemEntryProps) {
  const { chooser } = useStore(chooserStore)
  const [entry] = useState(() =>
    createItemEntry({
      addInTurn,
      clearError,
      findByBarcode: code => ipcClient.products.findByBarcode(code),
      fetchGroups: productId => ipcClient.modifiers.getProductModifiers(productId),
      choose: (product, groups) =>
        new Promise(resolve => {
          const answer = (options?: ChosenOption[]) => {
            chooserStore.setState({ chooser: undefined })
            resolve(options)
          }
          const chooser = (
            <ModifierOptionsDialog
              key={crypto.randomUUID()} // the next tap's chooser can follow within one render
              product={product}
              groups={groups}
              onConfirm={answer}
              onClose={() => answer()}
            />
          )
          chooserStore.setState({ chooser })
        }),
    }),
  )
  useRegisterScans({
    enabled: isScanning && !chooser,
    onScan: entry.scan,
    onReject: reason =>
      keepNotice(reason === 'too-long' ? register.barcodeTooLong : cafeRegister.scanUnsupported),
  })
  return { entry, chooser }
}
