import { useRef, useState } from 'react'
import { pause } from '#renderer/ui/pause.ts'
import { DOUBLE_TAP_MS, type Order, type OrderBoard } from './order-board.ts'
import type { Question } from './order-questions.ts'

export interface OpenQuestion {
  readonly question: Question
  readonly answer: (isYes: boolean) => void
}

/** The questions that actions ask on their way; `open` is the one that waits for its answer. */
export function useQuestion(act: OrderBoard['act']) {
  const [open, setOpen] = useState<OpenQuestion>()
  const isAsking = useRef(false)

  async function ask(question: Question): Promise<boolean> {
    // of two cards that were tapped at once, the first counts
    if (isAsking.current) return false
    isAsking.current = true
    const isYes = await new Promise<boolean>(resolve => setOpen({ question, answer: resolve }))
    await secondTap()
    setOpen(undefined)
    isAsking.current = false
    return isYes
  }

  /** Does something about an order once the user has confirmed it. */
  const runConfirmed = (order: Order, question: Question, work: () => Promise<unknown>): void =>
    void act(order, async () => {
      await secondTap()
      if (await ask(question)) await work()
      return undefined
    })
  return { ask, runConfirmed, open }
}

/** Lets a second tap pass, which would otherwise hit what comes next: a dialog's button, or a menu item. */
export const secondTap = () => pause(DOUBLE_TAP_MS)
