/*
 * Tells which of the two businesses is open on this device and changes to the other after a
 * confirmation. The open track comes from the service and picks both the texts and the target of
 * the change. The state of online ordering only adds a warning to the dialog. Once the change is
 * accepted, the dialog stays busy while the application restarts.
 */
import { useState } from 'react'
import { ipcClient } from '#bridge/ipc-client.ts'
import { isWebClient } from '#bridge/is-web-client.ts'
import { type BusinessTrack, otherTrack } from '#contract/business-track.ts'
import { Alert } from '#renderer/ui/alert.tsx'
import { Button } from '#renderer/ui/button.tsx'
import { ConfirmActionDialog } from '#renderer/ui/confirm-action-dialog.tsx'
import { type Label, useT } from '#renderer/ui/language.ts'
import { useAction } from '#renderer/ui/use-action.ts'
import { useRequest } from '#renderer/ui/use-request.ts'

/**
 * The texts are filed under the business that is open, so change and afterwards speak of the other
 * one. Under retail, for example, the button reads "Change to the café".
 */
interface BusinessLabels {
  readonly open: Label
  readonly change: Label
  readonly afterwards: Label
  readonly ordersWait: Label
}

/** By the business that is open. */
export const business: Readonly<Record<BusinessTrack, BusinessLabels>> = {
  retail: {
    open: {
      en: 'The store is open on this device. The café has data of its own: menu, employees, stock and sales.',
      ar: 'يعمل هذا الجهاز الآن على المتجر. للكافيه بيانات مستقلة: المنيو والموظفون والمخزون والمبيعات.',
    },
    change: { en: 'Change to the café', ar: 'الانتقال إلى الكافيه' },
    afterwards: {
      en: 'Finish the open sale first. The application starts again with the data of the café. The first time, it asks for an administrator there. The data of the store is kept, and you can change back here.',
      ar: 'أكمل البيع المفتوح أولاً. يُعاد تشغيل التطبيق على بيانات الكافيه، ويطلب في المرة الأولى إنشاء مسؤول لها. تبقى بيانات المتجر محفوظة، ويمكنك العودة إليها من هنا.',
    },
    ordersWait: {
      en: 'Online orders of the store wait until you change back.',
      ar: 'تنتظر طلبات المتجر الأونلاين حتى تعود إليه.',
    },
  },
  cafe: {
    open: {
      en: 'The café is open on this device. The store has data of its own: products, employees, stock and sales.',
      ar: 'يعمل هذا الجهاز الآن على الكافيه. للمتجر بيانات مستقلة: المنتجات والموظفون والمخزون والمبيعات.',
    },
    change: { en: 'Change to the store', ar: 'الانتقال إلى المتجر' },
    afterwards: {
      en: 'Finish the open sale first. The application starts again with the data of the store. The first time, it asks for an administrator there. The data of the café is kept, and you can change back here.',
      ar: 'أكمل البيع المفتوح أولاً. يُعاد تشغيل التطبيق على بيانات المتجر، ويطلب في المرة الأولى إنشاء مسؤول لها. تبقى بيانات الكافيه محفوظة، ويمكنك العودة إليها من هنا.',
    },
    ordersWait: {
      en: 'Online orders of the café wait until you change back.',
      ar: 'تنتظر طلبات الكافيه الأونلاين حتى تعود إليه.',
    },
  },
}
const heading: Label = { en: 'Store and café', ar: 'المتجر والكافيه' }
const restarting: Label = { en: 'Restarting…', ar: 'جارٍ إعادة التشغيل…' }

/** Changes between the two businesses of a device. */
export function Business() {
  const t = useT()
  // An error here replaces the whole section, since without the track neither the texts nor the
  // target are known.
  const { value, error } = useRequest(ipcClient.settings.getTrack, [])
  // The web client gets an empty object without a request, which counts as no active ordering.
  // While the status is loading or has failed, the warning about waiting orders is left out and
  // the change remains possible.
  const orders = useRequest(async () => (isWebClient ? {} : await ipcClient.onlineOrders.status()), [])
  const [isAsking, setAsking] = useState(false)
  // Kept apart from action.isBusy, which covers the request only. This one keeps the dialog busy
  // from the answer until the application goes down.
  const [isRestarting, setRestarting] = useState(false)
  const action = useAction()
  if (error) return <Alert>{error}</Alert>
  // Covers both the time before the answer and an answer without a track; in either case there is
  // nothing to change between.
  if (!value?.track) return null

  const labels = business[value.track]
  // The target is worked out from the stored track at each render, so it always fits the labels
  // above it.
  const track = otherTrack(value.track)
  // The dialog joins these into one paragraph. With ordering active there are two sentences
  // groups, the restart first and the waiting orders second; otherwise only the first.
  const consequences = [labels.afterwards, ...(orders.value?.active ? [labels.ordersWait] : [])]
  // The service says whether it restarts, and that answer is taken over as it is. If the request
  // rejects, isRestarting stays false and the dialog shows the error.
  const change = () =>
    action.run(async () => setRestarting((await ipcClient.settings.setTrack({ track })).restarting))
  return (
    <section className="flex flex-col items-start gap-3 border-t pt-5">
      <h3 className="font-semibold">{t(heading)}</h3>
      <p className="text-quiet">{t(labels.open)}</p>
      <Button onClick={() => setAsking(true)}>{t(labels.change)}</Button>
      <ConfirmActionDialog
        open={isAsking}
        title={t(labels.change)}
        description={consequences.map(t).join(' ')}
        actionLabel={t(labels.change)}
        busyLabel={t(restarting)}
        isSubmitting={action.isBusy || isRestarting}
        error={action.error?.message}
        onOpenChange={setAsking}
        onConfirm={change}
      />
    </section>
  )
}
