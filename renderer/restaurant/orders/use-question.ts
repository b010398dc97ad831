import { useState } from 'react'
import { DOUBLE_TAP_MS } from './order-board.ts'

/** A question that an action asks on its way. `answer` is set while it is open. */
export function useQuestion() {
  const [answer, setAnswer] = useState<(isYes: boolean) => void>()

  async function ask(): Promise<boolean> {
    const isYes = await new Promise<boolean>(resolve => setAnswer(() => resolve))
    await secondTap()
    setAnswer(undefined)
    return isYes
  }
  return { ask, answer }
}

/** Lets a second tap pass, which would otherwise hit what comes next: a dialog's button, or a menu item. */
export const secondTap = () => new Promise(resolve => setTimeout(resolve, DOUBLE_TAP_MS))
