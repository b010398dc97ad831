import { useState } from 'react'
import { ipcClient } from '#bridge/ipc-client.ts'
import type { LostConnection } from '#contract/runtime.ts'
import { Alert } from '#renderer/ui/alert.tsx'
import { Button } from '#renderer/ui/button.tsx'
import { ConfirmActionDialog } from '#renderer/ui/confirm-action-dialog.tsx'
import { type Label, useT } from '#renderer/ui/language.ts'
import { useAction } from '#renderer/ui/use-action.ts'
import { useRequest } from '#renderer/ui/use-request.ts'

const labels = {
  title: {
    en: 'This computer no longer opens the key of the stored secrets',
    ar: 'لم يعد هذا الجهاز يفتح مفتاح البيانات السرية المحفوظة',
  },
  cause: {
    en: "That happens when the password of the computer's user was reset, or the data came from another computer. Selling goes on, but nothing new can be linked.",
    ar: 'يحدث ذلك عند إعادة تعيين كلمة مرور مستخدم الجهاز أو نقل البيانات من جهاز آخر. يستمر البيع، لكن لا يمكن إجراء أي ربط جديد.',
  },
  restart: {
    en: 'Restart the computer, and sign in to it with the same user as before. If the key still does not open then, you can make a new one here.',
    ar: 'أعد تشغيل الجهاز وادخل إليه بالمستخدم نفسه كما في السابق. إن لم يُفتح المفتاح بعد ذلك، يمكنك إنشاء مفتاح جديد من هنا.',
  },
  renew: { en: 'Make a new key', ar: 'إنشاء مفتاح جديد' },
  renewing: { en: 'Making the key…', ar: 'جارٍ إنشاء المفتاح…' },
  afterwards: { en: 'Afterwards you have to link anew:', ar: 'بعد ذلك يجب إعادة ربط ما يلي:' },
  nothing: { en: 'Nothing has to be linked anew.', ar: 'لا شيء يحتاج إلى إعادة ربط.' },
  kept: {
    en: 'The old key and everything that it protects are kept, and used again if the key opens one day.',
    ar: 'يبقى المفتاح القديم وكل ما يحميه محفوظًا، ويُستخدم من جديد إن أمكن فتحه لاحقًا.',
  },
} satisfies Record<string, Label>

const connections: Readonly<Record<LostConnection, Label>> = {
  eInvoicing: { en: 'e-invoicing (ZATCA)', ar: 'الفوترة الإلكترونية (هيئة الزكاة)' },
  ordering: { en: 'online ordering', ar: 'منصة الطلبات الأونلاين' },
  phones: { en: 'the paired phones', ar: 'الجوالات المرتبطة' },
  centralServer: {
    en: 'the registration with the central server (ask support)',
    ar: 'تسجيل الجهاز في الخادم المركزي (تواصل مع الدعم)',
  },
}

/** Tells administrators the way on when the system refuses the master key. */
export function SecretKeyNotice() {
  const t = useT()
  const { value: trouble, reload } = useRequest(ipcClient.secretKey.findTrouble, [])
  const renewing = useAction()
  const [isAsking, setAsking] = useState(false)
  if (!trouble) return null

  const renew = () =>
    renewing.run(async () => {
      await ipcClient.secretKey.renew()
      setAsking(false)
      await reload()
    })
  const lost = trouble.connections.map(connection => t(connections[connection]))
  return (
    <Alert tone="warn" title={t(labels.title)}>
      {t(labels.cause)} {!trouble.isLasting && t(labels.restart)}
      <bdi dir="ltr" className="mt-1 block text-small">
        {trouble.reason}
      </bdi>
      {trouble.isLasting && (
        <Button className="mt-2" onClick={() => setAsking(true)}>
          {t(labels.renew)}
        </Button>
      )}
      <ConfirmActionDialog
        open={isAsking}
        title={t(labels.renew)}
        description={
          <>
            {t(lost.length > 0 ? labels.afterwards : labels.nothing)}
            {lost.map(name => (
              <span key={name} className="block ps-3">
                – {name}
              </span>
            ))}
            <span className="mt-2 block">{t(labels.kept)}</span>
          </>
        }
        actionLabel={t(labels.renew)}
        busyLabel={t(labels.renewing)}
        isSubmitting={renewing.isBusy}
        error={renewing.error?.message}
        onOpenChange={setAsking}
        onConfirm={renew}
      />
    </Alert>
  )
}
