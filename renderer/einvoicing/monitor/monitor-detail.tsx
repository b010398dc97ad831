/*
 * Shows one opened e-invoice: advice on what can still be done about it, its chain values and its
 * delivery attempts. It keeps no state about the invoice; resending and closing go to the parent
 * through callbacks. When it mounts it takes the focus and scrolls into view, and its close button
 * gives the focus back before the parent removes it.
 */
import type { ZatcaMonitorDetail } from '#contract/zatca-monitor.ts'
import { Alert } from '#renderer/ui/alert.tsx'
import { bringIntoView } from '#renderer/ui/bring-into-view.ts'
import { Button } from '#renderer/ui/button.tsx'
import { Fact } from '#renderer/ui/fact.tsx'
import { OwnDirection } from '#renderer/ui/own-direction.tsx'
import { useReturnFocus } from '#renderer/ui/use-return-focus.ts'
import { GatewayResponses } from './gateway-responses.tsx'
import { clearedCopyText, docLabel } from './monitor-texts.ts'

const UNDELIVERABLE =
  'لا يمكن إرسال هذه الفاتورة من هذا الجهاز، لأن المفاتيح التي وُقّعت بها لم تعد عليه. إن كانت ما زالت على الجهاز القديم فأرسلها منه، وإلا فراجع الهيئة بشأنها.'
/**
 * A status without an entry gives undefined, and then no alert is drawn.
 */
const ADVICE: Partial<Record<ZatcaMonitorDetail['status'], string>> = {
  rejected:
    'رفضت الهيئة هذه الفاتورة. لا يمكن تعديلها أو إعادة توقيعها — صحّح البيانات ثم أصدر إشعارًا دائنًا عليها وفاتورة جديدة صحيحة.',
  failed: 'لم تُوقّع هذه الفاتورة بسبب خطأ في بياناتها (انظر الرسالة أدناه). صحّح البيانات وأصدر فاتورة جديدة.',
}

interface MonitorDetailProps {
  readonly detail: ZatcaMonitorDetail
  readonly isResending: boolean
  readonly onResend: () => void
  readonly onClose: () => void
}

/** The detail opens below the table, usually out of sight. */
function focusAndShow(region: HTMLElement | null) {
  // This function stands outside the component so that its identity stays the same: React would
  // call a new ref function after each render and pull the focus back here. React also calls it
  // with null on unmount, hence the `?.`. Scrolling is left to the next line, as a plain focus
  // would make the browser scroll by itself.
  region?.focus({ preventScroll: true })
  bringIntoView(region)
}

export function MonitorDetail({ detail, isResending, onResend, onClose }: MonitorDetailProps) {
  const { status, originalInvoiceNumber, reason } = detail
  // Undeliverable outranks the status: a 'submitted' invoice normally has no advice, but gets this
  // text once it is undeliverable, and loses its resend button too.
  const advice = detail.undeliverable ? UNDELIVERABLE : ADVICE[status]
  // The keys are the labels on screen, drawn in this order. An empty or missing `pih` shows as a
  // dash.
  const chain = { UUID: detail.uuid, ICV: detail.icv, Hash: detail.xmlHash, PIH: detail.pih || '—' }
  const returnFocus = useReturnFocus(true)
  function close() {
    returnFocus()
    onClose()
  }
  return (
    <section
      ref={focusAndShow}
      tabIndex={-1}
      aria-label="تفاصيل الفاتورة"
      className="flex scroll-mt-16 scroll-mb-6 flex-col gap-4 rounded-medium border bg-raised p-4 outline-none"
    >
      <header className="flex flex-wrap items-center gap-2">
        <h3 className="grow text-large font-semibold">
          {docLabel(detail)} — <bdi>{detail.invoiceNumber ?? '—'}</bdi>
        </h3>
        {status === 'submitted' && !detail.undeliverable && (
          <Button look="primary" disabled={isResending} onClick={onResend}>
            {isResending ? 'جارٍ الإرسال…' : 'إعادة الإرسال الآن'}
          </Button>
        )}
        <Button onClick={close}>إغلاق</Button>
      </header>
      <dl className="grid gap-x-6 gap-y-3 md:grid-cols-2">
        {Object.entries(chain).map(([label, value]) => (
          <Fact key={label} label={label}>
            <bdi dir="ltr" className="font-mono text-small">
              {value}
            </bdi>
          </Fact>
        ))}
        {originalInvoiceNumber && (
          <Fact label="الفاتورة الأصلية">
            <bdi>{originalInvoiceNumber}</bdi>
          </Fact>
        )}
        {reason && (
          <Fact label="السبب">
            <OwnDirection>{reason}</OwnDirection>
          </Fact>
        )}
        <Fact label="نسخة الهيئة المعتمدة">{clearedCopyText(detail)}</Fact>
      </dl>
      {advice && <Alert>{advice}</Alert>}
      <GatewayResponses responses={detail.responses} />
    </section>
  )
}
