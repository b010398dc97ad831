import { Button } from '#renderer/ui/button.tsx'
import { useT } from '#renderer/ui/language.ts'
import { type CountsAs, HOW_IT_COUNTS, PAYMENT_ANSWERS, paidByLabel } from './payment-answers.ts'

const CHOICES = ['card', 'cash', 'by hand'] as const

interface PaymentQuestionProps {
  /** Empty if the platform names no method. */
  readonly paidBy: string
  readonly isLocked: boolean
  /** Absent where the user may not answer. */
  readonly onAnswer: ((countsAs: CountsAs) => void) | undefined
}

/** Asks how the money counts that a customer has paid online by a method unknown until now. */
export function PaymentQuestion({ paidBy, isLocked, onAnswer }: PaymentQuestionProps) {
  const t = useT()
  return (
    <div className="flex flex-col gap-2 rounded-small border border-warn bg-warn-soft px-3 py-2">
      <p className="font-semibold">{t(paidByLabel(paidBy))}</p>
      <p className="text-[0.875em]/snug">{t(HOW_IT_COUNTS)}</p>
      {onAnswer && (
        <div className="flex gap-2">
          {CHOICES.map(choice => (
            <Button
              key={choice}
              size="large"
              className="min-w-0 grow px-2!"
              disabled={isLocked}
              onClick={() => onAnswer(choice)}
            >
              {t(PAYMENT_ANSWERS[choice].label)}
            </Button>
          ))}
        </div>
      )}
    </div>
  )
}
