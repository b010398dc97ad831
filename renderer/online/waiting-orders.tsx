/*
 * Warns that online orders are waiting for a business other than the one open on the device. The
 * text is looked up by the `of` prop and shown in the current language; the caller decides when
 * the warning is needed.
 */
import type { BusinessTrack } from '#contract/business-track.ts'
import { Alert } from '#renderer/ui/alert.tsx'
import { type Label, useT } from '#renderer/ui/language.ts'

/** By the business whose orders wait. */
const TEXTS: Readonly<Record<BusinessTrack, Label>> = {
  cafe: {
    en: 'The café receives online orders through a connection of its own. Its orders wait until the café is open on this device.',
    ar: 'يستقبل الكافيه الطلبات الأونلاين عبر ربط خاص به، وتنتظر طلباته حتى تنتقل إلى الكافيه على هذا الجهاز.',
  },
  retail: {
    en: 'The store receives online orders through a connection of its own. Its orders wait until the store is open on this device.',
    ar: 'يستقبل المتجر الطلبات الأونلاين عبر ربط خاص به، وتنتظر طلباته حتى تنتقل إلى المتجر على هذا الجهاز.',
  },
}

/** Says that customers order from the device's other business. */
export function WaitingOrders({ of }: { readonly of: BusinessTrack }) {
  // The Record type demands a text for every track, so the lookup has no missing case to handle.
  return <Alert tone="warn">{useT()(TEXTS[of])}</Alert>
}
