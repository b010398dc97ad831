import type { LostConnection } from '#contract/runtime.ts'
import type { Label } from '#renderer/ui/language.ts'

export const secretKey = {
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

export const lostConnections: Readonly<Record<LostConnection, Label>> = {
  eInvoicing: { en: 'e-invoicing (ZATCA)', ar: 'الفوترة الإلكترونية (هيئة الزكاة)' },
  ordering: { en: 'online ordering', ar: 'منصة الطلبات الأونلاين' },
  phones: { en: 'the paired phones', ar: 'الجوالات المرتبطة' },
  centralServer: {
    en: 'the registration with the central server (ask support)',
    ar: 'تسجيل الجهاز في الخادم المركزي (تواصل مع الدعم)',
  },
}
