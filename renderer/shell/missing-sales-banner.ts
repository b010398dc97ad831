/*
 * Builds the notice about lost entries in both languages at once, so the caller can switch
 * language without building it again. Two choices shape it: whether the time of the loss is known,
 * and whether the loss is certain.
 */
import { isolated } from '#common/unicode-text.ts'
import type { MissingSales } from '#contract/missing-sales.ts'
import { formatDateTime } from '#renderer/ui/format-date.ts'
import type { Label } from '#renderer/ui/language.ts'

/** What the owner is told when the data file has lost its newest entries. */
export function missingSalesText({ since, lastInvoice, isCertain }: MissingSales): Label {
  const number = isolated(lastInvoice)
  // Stays empty when since is, which switches the wording below from "after …" to "until now".
  const time = since && isolated(formatDateTime(since))
  const after = { en: time ? `after ${time}` : 'until now', ar: time ? `بعد ${time}` : 'حتى الآن' }
  // A certain loss says "are missing"; otherwise the text says "may be missing" and asks for a
  // comparison with the last papers.
  const found = isCertain
    ? {
        en: `Sales and other entries made ${after.en} are missing: the data file has lost them. Keep their papers for your accountant.`,
        ar: `فقد ملف البيانات ما سُجّل ${after.ar} من مبيعات وغيرها. احتفظ بأوراقها للمحاسب.`,
      }
    : {
        en: `Sales and other entries made ${after.en} may be missing: the data file came to this computer by itself. Compare it with the last papers.`,
        ar: `قد يكون ما سُجّل ${after.ar} من مبيعات وغيرها مفقودًا، لأن ملف البيانات نُقل وحده إلى هذا الجهاز. قارنه بآخر الأوراق المطبوعة.`,
      }
  return {
    en: `${found.en} New invoices go on after ${number}, so that no number comes twice.`,
    ar: `${found.ar} تستمر الفواتير الجديدة بعد ${number} حتى لا يتكرر أي رقم.`,
  }
}
