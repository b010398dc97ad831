import { ipcClient } from '#bridge/ipc-client.ts'
import { useBarcodeWedge } from '#renderer/sales/scanner/use-barcode-wedge.ts'
import { useKeyCount } from '#renderer/sales/scanner/use-key-count.ts'
import { useAction } from '#renderer/ui/use-action.ts'
import type { CountLine } from './count-sheet.ts'

interface CountScans {
  readonly enabled: boolean
  readonly lines: readonly CountLine[]
  /** Takes the focus from the scanned-into count at once: what is typed next belongs to another line. */
  readonly leaveCount: () => void
  readonly onFound: (line: CountLine) => void
  readonly onMissed: (code: string) => void
}

/** Finds the line of scanned goods, wherever the focus is. Returns why the last look-up failed. */
export function useCountScans({
  enabled,
  lines,
  leaveCount,
  onFound,
  onMissed,
}: CountScans): string | undefined {
  const lookUp = useAction({ mayOverlap: true })
  const keyCount = useKeyCount()
  async function find(code: string) {
    const keysAtScan = keyCount.current
    leaveCount()
    await lookUp.run(async () => {
      const line = await lineOf(lines, code)
      if (keyCount.current !== keysAtScan) return // the next scan has begun
      if (line) onFound(line)
      else onMissed(code)
    })
  }
  useBarcodeWedge({ enabled, leavesDialogs: true, onScan: find, onReject: (_, code) => find(code) })
  return lookUp.error?.message
}

async function lineOf(lines: readonly CountLine[], code: string): Promise<CountLine | undefined> {
  const product = await ipcClient.products.findByBarcode(code)
  return (
    lines.find(({ productId }) => productId === product?.id) ??
    lines.find(({ productSku }) => productSku.toLowerCase() === code.toLowerCase())
  )
}
