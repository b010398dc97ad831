import { register } from '../register/register-labels.ts'
import { useBarcodeWedge } from '../scanner/use-barcode-wedge.ts'
import { keepNotice } from './notices.ts'

interface MissedScans {
  readonly enabled: boolean
  readonly onMissed?: () => void
}

/** For a window that covers the register: what is scanned meanwhile isn't added, and must not leave unpaid. */
export function useMissedScans({ enabled, onMissed }: MissedScans): void {
  const keep = (code: string) => {
    keepNotice(register.scannedBehindWindow, code)
    onMissed?.()
  }
  useBarcodeWedge({ enabled, leavesSearches: true, onScan: keep, onReject: (_, code) => keep(code) })
}
