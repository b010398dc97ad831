import { Check, Copy } from 'lucide-react'
import { useEffect, useState } from 'react'
import { Button } from './button.tsx'
import { classes } from './classes.ts'
import { type Label, useT } from './language.ts'

interface CopyButtonProps {
  readonly value: string
  readonly label: Label
  /** Shown for a moment once the value is on the clipboard. */
  readonly copied: Label
  readonly copiedForMs?: number
}

export function CopyButton({ value, label, copied, copiedForMs = 1500 }: CopyButtonProps) {
  const t = useT()
  const [isCopied, setCopied] = useState(false)
  useEffect(() => {
    if (!isCopied) return
    const timer = setTimeout(() => setCopied(false), copiedForMs)
    return () => clearTimeout(timer)
  }, [isCopied, copiedForMs])
  async function copy() {
    try {
      await navigator.clipboard.writeText(value)
      setCopied(true)
    } catch {
      // the label doesn't change, and the value beside it can still be selected
    }
  }
  return (
    <Button size="small" onClick={copy}>
      {/* both in one place, so that the button keeps its width */}
      <span className="grid justify-items-center *:col-start-1 *:row-start-1 *:flex *:items-center *:gap-1.5">
        <span className={classes(isCopied && 'invisible')}>
          <Copy aria-hidden />
          {t(label)}
        </span>
        <span className={classes(!isCopied && 'invisible')}>
          <Check aria-hidden />
          {t(copied)}
        </span>
      </span>
    </Button>
  )
}
