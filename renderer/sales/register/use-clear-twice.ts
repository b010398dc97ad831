import { useEffect, useState } from 'react'
import { registerStore } from '../cart/register-store.ts'
import { useRegisterStore } from '../cart/use-register-store.ts'

const ARMED_MS = 3000

/** A cart with lines is cleared only by a second press soon after the first. */
export function useClearTwice(onCleared: () => void) {
  const [isArmed, setArmed] = useState(false)
  const isEmpty = useRegisterStore(cart => cart.lines.length === 0)
  if (isArmed && isEmpty) setArmed(false)
  useEffect(() => {
    if (!isArmed) return
    const timer = setTimeout(() => setArmed(false), ARMED_MS)
    return () => clearTimeout(timer)
  }, [isArmed])

  function press() {
    const { lines, clearCart } = registerStore.getState()
    if (lines.length > 0 && !isArmed) return setArmed(true)
    clearCart()
    onCleared()
  }
  return { isArmed, press }
}
