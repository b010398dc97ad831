import { useEffect, useRef, useState } from 'react'
import { flushSync } from 'react-dom'
import { type RegisterState, registerStore } from '../cart/register-store.ts'
import { useRegisterStore } from '../cart/use-register-store.ts'

const ARMED_MS = 3000

const hasLines = (cart: RegisterState): boolean => cart.lines.length > 0

/** A cart that needs care, normally one with lines, is cleared only by a second press soon after the first. */
export function useClearTwice(onCleared: () => void, needsCare = hasLines) {
  const [isArmed, setArmed] = useState(false)
  // both presses may have waited behind one scan
  const latest = useRef(isArmed)
  latest.current = isArmed
  const isEmpty = useRegisterStore(cart => cart.lines.length === 0)
  if (isArmed && isEmpty) setArmed(false)
  useEffect(() => {
    if (!isArmed) return
    const timer = setTimeout(() => setArmed(false), ARMED_MS)
    return () => clearTimeout(timer)
  }, [isArmed])

  function press() {
    const cart = registerStore.getState()
    if (needsCare(cart) && !latest.current) return flushSync(() => setArmed(true))
    cart.clearCart()
    onCleared()
  }
  return { isArmed, press }
}
