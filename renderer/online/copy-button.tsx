/*
 * Copies a text to the clipboard and says so on the button for a moment.
 */
import { Check, Copy } from 'lucide-react'
import { useEffect, useState } from 'react'
import { Button } from '#renderer/ui/button.tsx'
import { useT } from '#renderer/ui/language.ts'
import { site } from './site-labels.ts'

const SAYS_SO_MS = 1500

export function CopyButton({ value }: { readonly value: string }) {
  const t = useT()
  const [isCopied, setCopied] = useState(false)
  // The cleanup stops the timer if the button goes away first. A second press at 1000 ms changes
  // no state, so the label still returns at 1500 ms.
  useEffect(() => {
    if (!isCopied) return
    const timer = setTimeout(() => setCopied(false), SAYS_SO_MS)
    return () => clearTimeout(timer)
  }, [isCopied])
  return (
    <Button
      size="small"
      className="min-w-24" // for both labels, so that its neighbours stay where they are
      onClick={async () => {
        // Awaited, so that "copied" is not claimed before the write has succeeded.
        await navigator.clipboard.writeText(value)
        setCopied(true)
      }}
    >
      {isCopied ? <Check aria-hidden /> : <Copy aria-hidden />}
      {t(isCopied ? site.copied : site.copy)}
    </Button>
  )
}
