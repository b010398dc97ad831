import { register } from '../register/register-labels.ts'
import { type BarcodeWedgeProps, useBarcodeWedge } from '../scanner/use-barcode-wedge.ts'
import { keepNotice } from './notices.ts'

interface MissedScans {
  readonly enabled: boolean
  readonly onMissed?: () => void
}

const keepMissed = (code: string): void => keepNotice(register.scannedBehindWindow, code)

/** For a window that covers the register: what is scanned meanwhile isn't added, and must not leave unpaid. */
export function useMissedScans({ enabled, onMissed }: MissedScans): void {
  const keep = (code: string) => {
    keepMissed(code)
    onMissed?.()
  }
  useBarcodeWedge({ enabled, leavesSearches: true, onScan: keep, onReject: (_, code) => keep(code) })
}

/** A register's own scans. The shell's windows, such as the question before signing out, cover it as well. */
export function useRegisterScans({ onScan, ...others }: BarcodeWedgeProps): void {
  // every window dims the page behind it; a panel or a menu leaves the cart in sight
  const isCovered = () => document.querySelector('.dialog-veil') !== null
  useBarcodeWedge({ ...others, onScan: code => (isCovered() ? keepMissed(code) : onScan(code)) })
}
