import { useEffect, useRef } from 'react'

/**
 * How many keys have been struck. Whoever looks up a scan before moving the focus compares it: in the middle of the
 * next scan, that would cut the code in two.
 */
export function useKeyCount(): { readonly current: number } {
  const count = useRef(0)
  useEffect(() => {
    const onKey = () => void count.current++
    // not on the window, where the reader swallows the rest of a scan
    document.addEventListener('keydown', onKey, { capture: true })
    return () => document.removeEventListener('keydown', onKey, { capture: true })
  }, [])
  return count
}
