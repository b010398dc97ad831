/*
 * Holds the English and Arabic texts for a secrets key that no longer works. The first group
 * explains the trouble and the renewal, and the second names the connections that a renewal
 * breaks. The notice picks from them by the state of the trouble that it is told about.
 */
import type { LostConnection } from '#contract/runtime.ts'
import type { Label } from '#renderer/ui/language.ts'

/**
 * Here satisfies checks that each entry is a Label and still keeps the exact key names, so a
 * misspelt secretKey.something fails to compile.
 */
export const secretKey = {
  title: {
    en: 'The key of the stored secrets no longer works on this computer',
    ar: 'لم يعد مفتاح البيانات السرية يعمل على هذا الجهاز',
  },
  cause: {
    en: "That happens when the password of the computer's user was reset, or the data came from another computer. Selling goes on, but nothing new can be linked.",
    ar: 'يحدث ذلك عند إعادة تعيين كلمة مرور مستخدم الجهاز أو نقل البيانات من جهاز آخر. يمكنك متابعة البيع، لكن لا يمكن إجراء أي ربط جديد.',
  },
  restart: {
    en: 'Restart the computer, and sign in to it as the same user as before. If the key still does not work then, you can make a new one here.',
    ar: 'أعد تشغيل الجهاز وسجّل الدخول إليه بالمستخدم نفسه. وإن لم يعمل المفتاح بعد ذلك، فيمكنك إنشاء مفتاح جديد من هنا.',
  },
  renew: { en: 'Make a new key', ar: 'إنشاء مفتاح جديد' },
  renewing: { en: 'Making the key…', ar: 'جارٍ إنشاء المفتاح…' },
  afterwards: { en: 'Afterwards you have to link anew:', ar: 'بعد ذلك يجب إعادة ربط ما يلي:' },
  nothing: { en: 'Nothing has to be linked anew.', ar: 'لا شيء يحتاج إلى إعادة ربط.' },
  kept: {
    en: 'The old key and everything that it protects are kept, and used again if the key ever works again.',
    ar: 'يبقى المفتاح القديم وكل ما يحميه محفوظًا، ويُستخدم من جديد إن عاد إلى العمل لاحقًا.',
  },
} satisfies Record<string, Label>

/**
 * The Record type demands a text for each LostConnection, so a new member of that union does not
 * compile until it is named here.
 */
export const lostConnections: Readonly<Record<LostConnection, Label>> = {
  eInvoicing: { en: 'e-invoicing (ZATCA)', ar: 'الفوترة الإلكترونية (هيئة الزكاة)' },
  ordering: { en: 'online ordering', ar: 'منصة الطلبات الأونلاين' },
  phones: { en: 'the paired phones', ar: 'الجوالات المرتبطة' },
  centralServer: {
    en: 'the registration with the central server (ask support)',
    ar: 'تسجيل الجهاز في الخادم المركزي (تواصل مع الدعم)',
  },
}
