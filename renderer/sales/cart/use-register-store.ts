import { useMemo } from 'react'
import { useStore } from 'zustand'
import type { CartTotals } from '#common/cart-totals.ts'
import { totalsOf } from './cart-pricing.ts'
import { type RegisterState, registerStore } from './register-store.ts'

export const useRegisterStore = <Part>(select: (cart: RegisterState) => Part): Part =>
  useStore(registerStore, select)

/** The live totals, priced again only when the lines or the sale's discount change. */
export function useCartTotals(): CartTotals {
  const lines = useRegisterStore(cart => cart.lines)
  const saleDiscount = useRegisterStore(cart => cart.saleDiscount)
  return useMemo(() => totalsOf(lines, saleDiscount), [lines, saleDiscount])
}
