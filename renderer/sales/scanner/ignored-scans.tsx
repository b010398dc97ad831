import { useEffect, useState } from 'react'
import { useT } from '#renderer/ui/language.ts'
import { useBarcodeWedge } from './use-barcode-wedge.ts'

const SHOWN_MS = 2500

const scanIgnored = {
  en: 'Scan ignored: nothing here takes it.',
  ar: 'تم تجاهل المسح: لا شيء هنا يستقبله.',
}

/**
 * Reads the scans that no screen has asked for, and says so: they fill in no field and press no button. Fields for a
 * code keep theirs with `data-keeps-scan`; searches needn't. It stands before the screens, whose readers go first.
 */
export function IgnoredScans() {
  const t = useT()
  const [latest, setLatest] = useState<object>()
  const say = () => setLatest({})
  useBarcodeWedge({ enabled: true, leavesSearches: true, onScan: say, onReject: say })
  useEffect(() => {
    if (!latest) return
    const timer = setTimeout(() => setLatest(undefined), SHOWN_MS)
    return () => clearTimeout(timer)
  }, [latest])
  return (
    // always there: screen readers hear only what changes in it, and open dialogs hide all but live regions
    <div
      aria-live="polite"
      className="pointer-events-none fixed inset-x-0 top-3 z-50 flex justify-center px-4"
    >
      {latest && (
        <p className="rounded-medium border bg-warn-soft px-3.5 py-2 font-medium text-warn shadow-high">
          {t(scanIgnored)}
        </p>
      )}
    </div>
  )
}
