import { useLayoutEffect, useRef } from 'react'
import { attachBarcodeWedge, type WedgeOptions } from './wedge-reader.ts'

export interface BarcodeWedgeProps extends WedgeOptions {
  readonly enabled: boolean
}

/** Reads scans while `enabled`. New callbacks take effect at once; a new setting starts the reader afresh. */
export function useBarcodeWedge({ enabled, onKeys, onScan, onReject, ...settings }: BarcodeWedgeProps): void {
  const latest = useRef({ onKeys, onScan, onReject })
  latest.current = { onKeys, onScan, onReject }
  // a layout effect, so that no key falls between one screen's reader and its dialog's
  // biome-ignore lint/correctness/useExhaustiveDependencies: the settings are compared by their values
  useLayoutEffect(() => {
    if (!enabled) return
    return attachBarcodeWedge(window, {
      ...settings,
      onKeys: over => latest.current.onKeys?.(over),
      onScan: code => latest.current.onScan(code),
      onReject: (reason, code) => latest.current.onReject?.(reason, code),
    })
  }, [enabled, JSON.stringify(settings)])
}
