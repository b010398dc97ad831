/*
 * Shows one address in two ways, as selectable text with a copy button and as a QR image, both
 * made from the same prop so that they cannot differ.
 */
import { useMemo } from 'react'
import { CopyButton } from '#renderer/ui/copy-button.tsx'
import { drawQr } from '#renderer/ui/draw-qr.ts'
import { link, workspace } from './workspace-labels.ts'

/** An address for the shop's other devices, to copy or to scan. */
export function WorkspaceLink({ address }: { readonly address: string }) {
  // Drawn again only when the address changes, not on other renders. The result is used directly
  // as the image source.
  const qr = useMemo(() => drawQr(address), [address])
  return (
    <div className="flex flex-wrap items-center gap-4 rounded-medium bg-sunken p-4">
      <img src={qr} alt={workspace.qr} className="size-22.5 rounded-small" />
      <div className="flex min-w-60 flex-1 flex-col items-start gap-3">
        <p dir="ltr" className="font-mono wrap-anywhere select-all">
          {address}
        </p>
        <CopyButton value={address} label={link.copy} copied={link.copied} copiedForMs={2000} />
      </div>
    </div>
  )
}
