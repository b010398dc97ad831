/*
 * Builds the demo invoice from the company profile and the edits, a short pause after the last
 * change. Nothing is built until there is a profile. Each result replaces the one before as a
 * whole, so it holds either a sheet or an error, and after an error there is no sheet until a
 * later build succeeds.
 */
import { useEffect, useState } from 'react'
import { ipcClient } from '#bridge/ipc-client.ts'
import type { DocumentCompany } from '#common/documents/document-input.ts'
import { shellLabel } from '#common/label.ts'
import { drawQr } from '#renderer/ui/draw-qr.ts'
import { useDirection } from '#renderer/ui/language.ts'
import { useRequest } from '#renderer/ui/use-request.ts'
import { buildDemoInput, type Demo } from './demo-input.ts'
import { DEMO_VAT_NUMBER } from './demo-qr.ts'
import { designLabels } from './design-labels.ts'
import type { Design } from './designs.ts'
import { lacksBuyerVat, type PreviewEdits } from './preview-edits.ts'

const REBUILD_DEBOUNCE_MS = 450

/** Shown when the profile can't be read, for instance by a user who may not. */
const COMPANY_FALLBACK: DocumentCompany = {
  name: 'متجر تجريبي',
  legalName: 'Demo Store',
  address: 'الرياض',
  phone: '0110000000',
  vatNumber: DEMO_VAT_NUMBER,
  crNumber: '1010999999',
}

interface Rebuilt {
  readonly sheet?: { readonly html: string }
  readonly error?: string
}

/** The demo document, rebuilt when the typing pauses. The previous one stays until then. */
export function useTemplatePreview(design: Design, edits: PreviewEdits) {
  const direction = useDirection()
  const config = useRequest(ipcClient.printing.getConfig, [])
  // Undefined while there is neither an error nor a value; the effect below then does nothing.
  const profile = config.error === undefined ? config.value?.company : COMPANY_FALLBACK
  const [rebuilt, setRebuilt] = useState<Rebuilt>({})
  useEffect(() => {
    if (!profile) return
    const waiting = setTimeout(
      () => setRebuilt(rebuild({ design, profile, edits, direction })),
      REBUILD_DEBOUNCE_MS,
    )
    // Each change cancels the waiting build: with edits at 0, 200 and 400 ms, one build runs at
    // about 850 ms. Unmounting cancels it too.
    return () => clearTimeout(waiting)
  }, [design, profile, edits, direction])
  return { ...rebuilt, profile }
}

function rebuild(demo: Demo): Rebuilt {
  if (lacksBuyerVat(demo.edits)) return { error: shellLabel(designLabels.buyerVatInvalid, demo.direction) }
  // The build runs in a timer, where a thrown error would reach no caller, so it is returned as a
  // message to show.
  try {
    return { sheet: { html: demo.design.build(buildDemoInput(demo, drawQr)) } }
  } catch (failure) {
    return { error: failure instanceof Error ? failure.message : String(failure) }
  }
}
