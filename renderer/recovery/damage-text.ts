import { isolated } from '#common/unicode-text.ts'
import type { Damage } from '#contract/damage.ts'
import type { Label } from '#renderer/ui/language.ts'

/** More would push the rest of the sentence out of the banner. */
const NAMES = 3

/** What to do about a part of the open shop's data that can't be read. */
export function damageText({ mayGoBack, whoMay }: Damage): Label {
  if (mayGoBack)
    return {
      en: "Part of the shop's data is damaged. Go back to a sound backup soon: the shop closes for that.",
      ar: 'جزء من بيانات المحل تالف. ارجع قريباً إلى نسخة احتياطية سليمة، وسيُغلق المحل أثناء ذلك.',
    }
  if (whoMay.length === 0)
    return {
      en: "Part of the shop's data is damaged. Tell whoever looks after the shop's computer. What still works can go on.",
      ar: 'جزء من بيانات المحل تالف. أبلغ المسؤول عن جهاز المحل. يمكن متابعة العمل فيما لا يزال يعمل.',
    }
  const names = whoMay.slice(0, NAMES).map(isolated)
  return {
    en: `Part of the shop's data is damaged. Call ${names.join(' or ')}, who can sign in here and go back to a sound backup. What still works can go on.`,
    ar: `جزء من بيانات المحل تالف. اتصل بـ ${names.join(' أو ')} لتسجيل الدخول هنا والرجوع إلى نسخة احتياطية سليمة. يمكن متابعة العمل فيما لا يزال يعمل.`,
  }
}
