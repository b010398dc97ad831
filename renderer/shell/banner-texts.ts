/*
 * Turns what is known about the disk, updates, e-invoicing, missing sales and the VAT number into
 * the list of banners to show. A small function or a constant per subject yields a banner in both
 * languages, or nothing; statusBanners puts them in order, drops the gaps and picks the language
 * last. The current time is passed in, not read here, so the same input gives the same banners. A
 * banner names its action by key, and bannerActions holds the button text for that key.
 */
import type { MissingSales } from '#contract/missing-sales.ts'
import type { StorageStatus, UpdateState } from '#contract/runtime.ts'
import type { ZatcaAlerts } from '#contract/zatca.ts'
import type { ZatcaKeyProblem } from '#contract/zatca-status.ts'
import { type FoundDamage, findBackup } from '#renderer/recovery/use-damage.ts'
import { daysUntil } from '#renderer/ui/format-date.ts'
import { formatDiskSpace } from '#renderer/ui/format-disk-space.ts'
import { type Direction, type Label, shellLabel } from '#renderer/ui/language.ts'
import { missingSalesText } from './missing-sales-banner.ts'

const HOUR_MS = 3_600_000

type Storage = Pick<StorageStatus, 'level' | 'freeBytes' | 'dataBytes'>
type Update = Pick<UpdateState, 'status' | 'version' | 'percent'>

export type BannerAction =
  | 'find-backup'
  | 'install-update'
  | 'download-update'
  | 'send-invoices'
  | 'link-device'
  | 'confirm-missing-sales'
  | 'enter-vat-number'

/**
 * Being a Record over BannerAction, this fails to compile when an action is added without its
 * label.
 */
export const bannerActions: Readonly<Record<BannerAction, Label>> = {
  'find-backup': findBackup,
  'install-update': { en: 'Restart now', ar: 'أعد التشغيل الآن' },
  'download-update': { en: 'Download update', ar: 'تحميل التحديث' },
  'send-invoices': { en: 'Send now', ar: 'أرسل الآن' },
  'link-device': { en: 'Link this computer', ar: 'اربط هذا الجهاز' },
  'confirm-missing-sales': { en: 'I have read this', ar: 'قرأت هذا' },
  'enter-vat-number': { en: 'Enter VAT number', ar: 'أدخل الرقم الضريبي' },
}
export const sendingInvoices: Label = { en: 'Sending…', ar: 'جارٍ الإرسال…' }

/**
 * Text is a Label while a banner is being built and a plain string once statusBanners has chosen
 * the language.
 */
type Banner<Text> = {
  readonly id:
    | 'damage'
    | 'storage'
    | 'update'
    | 'lost-keys'
    | 'refused-invoices'
    | 'certificate'
    | 'undelivered-invoices'
    | 'missing-sales'
    | 'vat-number'
  readonly tone: 'danger' | 'warning' | 'information'
  /**
   * In ARIA, an alert interrupts the screen reader and a status waits for a pause. It is set apart
   * from the tone: a certificate that merely warns is still an alert, and late invoices in the
   * danger tone are a status.
   */
  readonly role: 'alert' | 'status'
  readonly text: Text
  readonly action?: BannerAction
}
export type StatusBanner = Banner<string>

/** The status banners to show, from top to bottom. */
export function statusBanners({
  damage,
  storage,
  update,
  zatca,
  missingSales,
  vatNumber,
  now,
  direction,
}: {
  readonly damage: FoundDamage | undefined
  readonly storage: Storage | undefined
  readonly update: Update | undefined
  readonly zatca: ZatcaAlerts | undefined
  /**
   * Null and undefined both leave the banner out.
   */
  readonly missingSales?: MissingSales | null | undefined
  /** What a user can do about a shop without a valid VAT number. */
  readonly vatNumber?: 'enter' | 'ask' | undefined
  readonly now: number
  readonly direction: Direction
}): StatusBanner[] {
  // The order of this array is the order on screen, so moving an entry moves its banner. While
  // there is a key problem, the certificate banner is held back: with lost keys and a certificate
  // that expires in an hour, just the key banner appears. Rejected and undelivered invoices are
  // still reported beside it.
  const banners = [
    damage && damageBanner(damage),
    storage && storageBanner(storage),
    update && updateBanner(update),
    missingSales && missingSalesBanner(missingSales),
    zatca?.keyProblem ? KEY_PROBLEMS[zatca.keyProblem] : undefined,
    zatca?.deviceForgotten && FORGOTTEN_DEVICE,
    zatca && refusedBanner(zatca),
    zatca && !zatca.keyProblem && certificateBanner(zatca, now),
    zatca && undeliveredBanner(zatca, now),
    vatNumber && VAT_NUMBER_BANNERS[vatNumber],
  ]
  // The conditions above leave undefined, null or false where there is nothing to say. Comparing
  // with these three also narrows the type, so that the map can read banner.text.
  return banners
    .filter(banner => banner !== undefined && banner !== null && banner !== false)
    .map(banner => ({ ...banner, text: shellLabel(banner.text, direction) }))
}

const damageBanner = ({ text, mayGoBack }: FoundDamage): Banner<Label> => ({
  id: 'damage',
  tone: 'danger',
  role: 'alert',
  text,
  action: mayGoBack ? 'find-backup' : undefined,
})

function storageBanner({ level, freeBytes, dataBytes }: Storage): Banner<Label> | undefined {
  // The text needs the amount of free space, so an unknown one yields no banner, however serious
  // the level.
  if (level === 'ok' || freeBytes === null) return undefined
  const free = sizeLabel(freeBytes)
  const data = sizeLabel(dataBytes)
  if (level === 'low')
    return {
      id: 'storage',
      tone: 'warning',
      role: 'status',
      text: {
        en: `Low disk space: ${free.en} left (program data ${data.en}). Free up space or move large files to another drive`,
        ar: `المساحة الفارغة في الجهاز قليلة: ${free.ar} متبقية (بيانات البرنامج ${data.ar}). أفرغ مساحة أو انقل الملفات الكبيرة إلى قرص آخر`,
      },
    }
  // Reached by a level that is neither ok nor low, so a further level added to the type would be
  // shown as danger.
  return {
    id: 'storage',
    tone: 'danger',
    role: 'alert',
    text: {
      en: `Disk almost full: only ${free.en} left — saving invoices may stop. Free up space now (program data ${data.en})`,
      ar: `مساحة الجهاز على وشك النفاد: متبقٍ ${free.ar} فقط — قد يتوقف حفظ الفواتير. أفرغ مساحة الآن (بيانات البرنامج ${data.ar})`,
    },
  }
}

/**
 * Formats the size for both languages at once, because the direction isn't known until the end of
 * statusBanners. The second argument selects the Arabic form.
 */
const sizeLabel = (bytes: number): Label => ({
  en: formatDiskSpace(bytes, false),
  ar: formatDiskSpace(bytes, true),
})

function updateBanner({ status, version, percent }: Update): Banner<Label> | undefined {
  const banner = { id: 'update', tone: 'information', role: 'status' } as const
  // Checked before the version, since a finished download is worth telling even when its number is
  // unknown; the brackets are then left out. The texts further down print the version and can't do
  // without it.
  if (status === 'ready') {
    const named = version ? ` (${version})` : ''
    return {
      ...banner,
      action: 'install-update',
      text: {
        en: `A new version${named} is ready — it installs automatically when you close the app`,
        ar: `تحديث جديد${named} جاهز — سيُثبَّت تلقائيًا عند إغلاق البرنامج`,
      },
    }
  }
  if (!version) return undefined
  if (status === 'downloading') {
    // Both null and 0 are falsy and leave the number out, so the text starts as "downloading" and
    // becomes "downloading 40%" later.
    const progress = percent ? ` ${percent}%` : ''
    return {
      ...banner,
      text: {
        en: `A new version (${version}) is available — downloading${progress}, keep working`,
        ar: `يتوفر إصدار جديد (${version}) — جارٍ تنزيله${progress}، يمكنك متابعة العمل`,
      },
    }
  }
  // What remains besides an error, such as a running check, isn't shown. After an error the user
  // is offered the download by hand.
  if (status !== 'error') return undefined
  return {
    ...banner,
    action: 'download-update',
    text: {
      en: `A new version (${version}) is available — the automatic update failed; download it and install over this one (your data is kept)`,
      ar: `يتوفر إصدار جديد (${version}) — تعذّر التحديث التلقائي، حمّل التحديث وثبّته فوق النسخة الحالية (بياناتك محفوظة)`,
    },
  }
}

/** It stays until somebody who looks after the backups has read it. */
const missingSalesBanner = (missing: MissingSales): Banner<Label> => ({
  id: 'missing-sales',
  tone: 'danger',
  role: 'alert',
  action: 'confirm-missing-sales',
  text: missingSalesText(missing),
})

/**
 * Also the base for UNREADABLE_KEYS and FORGOTTEN_DEVICE, which replace just the text. A change to
 * the tone, role or action here reaches them too.
 */
const LOST_KEYS: Banner<Label> = {
  id: 'lost-keys',
  tone: 'danger',
  role: 'alert',
  action: 'link-device',
  text: {
    en: 'The e-invoicing keys on this computer are missing or damaged — no invoice can be signed until this computer is linked to ZATCA again',
    ar: 'مفاتيح الفوترة الإلكترونية مفقودة أو تالفة على هذا الجهاز — لا يمكن توقيع أي فاتورة حتى يُربط هذا الجهاز بهيئة الزكاة من جديد',
  },
}

const UNREADABLE_KEYS: Banner<Label> = {
  ...LOST_KEYS,
  text: {
    en: 'The e-invoicing keys cannot be read from the disk, so no invoice is signed. Restart the computer. If that does not help, link it to ZATCA again.',
    ar: 'تعذّرت قراءة مفاتيح الفوترة الإلكترونية من القرص، فلا تُوقَّع أي فاتورة. أعد تشغيل الجهاز، وإن استمرت المشكلة فأعد ربطه بهيئة الزكاة.',
  },
}

/**
 * Written out instead of spread from LOST_KEYS, because it has no action: the user is told to
 * restart and then sent to an administrator, with no link button.
 */
const LOCKED_KEYS: Banner<Label> = {
  id: 'lost-keys',
  tone: 'danger',
  role: 'alert',
  text: {
    en: 'This computer cannot read the e-invoicing keys, so no invoice is signed. Restart the computer. If that does not help, an administrator finds the way on under Settings.',
    ar: 'تعذّرت قراءة مفاتيح الفوترة الإلكترونية على هذا الجهاز، فلا تُوقَّع أي فاتورة. أعد تشغيل الجهاز، وإن استمرت المشكلة فسيجد المسؤول الحل في صفحة الإعدادات.',
  },
}

/**
 * The satisfies clause demands an entry for each ZatcaKeyProblem, so the lookup in statusBanners
 * can't miss.
 */
const KEY_PROBLEMS = {
  lost: LOST_KEYS,
  unreadable: UNREADABLE_KEYS,
  locked: LOCKED_KEYS,
} satisfies Record<ZatcaKeyProblem, Banner<Label>>

/**
 * Depends on its own flag, not on keyProblem, and so doesn't hold back the certificate banner.
 */
const FORGOTTEN_DEVICE: Banner<Label> = {
  ...LOST_KEYS,
  text: {
    en: "This computer was linked to ZATCA, but the restored backup doesn't know it — no invoice is signed until it is linked again",
    ar: 'كان هذا الجهاز مربوطًا بهيئة الزكاة، لكن النسخة المستعادة لا تعرف ذلك — لن توقَّع أي فاتورة حتى يُربط من جديد',
  },
}

const VAT_NUMBER: Banner<Label> = {
  id: 'vat-number',
  tone: 'warning',
  role: 'status',
  action: 'enter-vat-number',
  text: {
    en: 'Your invoices have no valid VAT number.',
    ar: 'فواتيرك بلا رقم ضريبي صحيح.',
  },
}

/**
 * Keyed by what the user can do about it: enter the number, or ask somebody who may.
 */
const VAT_NUMBER_BANNERS = {
  enter: VAT_NUMBER,
  ask: {
    ...VAT_NUMBER,
    action: undefined,
    text: {
      en: 'The invoices have no valid VAT number. An administrator enters it under Settings, Company.',
      ar: 'الفواتير بلا رقم ضريبي صحيح. يُدخله المسؤول من الإعدادات، قسم الشركة.',
    },
  },
} satisfies Record<string, Banner<Label>>

/**
 * Rejected and unsigned invoices share one banner. With 2 rejected and 1 failed, the parts are
 * joined to "2 invoice(s) rejected by ZATCA · 1 invoice(s) could not be signed", followed by a
 * single hint to review them. A count of 0 adds no part, and with no parts there is no banner.
 */
function refusedBanner({ rejected, failed }: ZatcaAlerts): Banner<Label> | undefined {
  const parts: Label[] = []
  if (rejected > 0)
    parts.push({
      en: `${rejected} invoice(s) rejected by ZATCA`,
      ar: `${rejected} فاتورة رفضتها هيئة الزكاة`,
    })
  if (failed > 0)
    parts.push({
      en: `${failed} invoice(s) could not be signed`,
      ar: `${failed} فاتورة لم تُوقَّع لخطأ في بياناتها`,
    })
  if (!parts.length) return undefined
  return {
    id: 'refused-invoices',
    tone: 'danger',
    role: 'alert',
    text: {
      en: `${parts.map(part => part.en).join(' · ')} — review them in the ZATCA portal`,
      ar: `${parts.map(part => part.ar).join(' · ')} — راجعها في بوابة ZATCA`,
    },
  }
}

/**
 * The days left decide everything: above 30 there is no banner, from 30 to 8 a warning, from 7
 * down danger, and below 0 the text says that it has expired. With an hour left the count is 0,
 * which still reads as expiring.
 */
function certificateBanner({ certExpiresAt }: ZatcaAlerts, now: number): Banner<Label> | undefined {
  if (!certExpiresAt) return undefined
  const days = daysUntil(certExpiresAt, now)
  if (days > 30) return undefined
  return {
    id: 'certificate',
    tone: days <= 7 ? 'danger' : 'warning',
    role: 'alert',
    text:
      days < 0
        ? {
            en: 'The ZATCA device certificate has expired — invoices are refused until you renew it in the ZATCA portal (OTP from Fatoora)',
            ar: 'انتهت شهادة جهاز ZATCA — الفواتير لا تُقبل حتى تجددها من بوابة ZATCA برمز OTP من فاتورة',
          }
        : {
            en: `The ZATCA device certificate expires in ${days} day(s) — renew it in the ZATCA portal with an OTP from Fatoora`,
            ar: `شهادة جهاز ZATCA تنتهي خلال ${days} يوم — جدّدها من بوابة ZATCA برمز OTP من منصة فاتورة`,
          },
  }
}

function undeliveredBanner(
  { pending, oldestPendingAt }: ZatcaAlerts,
  now: number,
): Banner<Label> | undefined {
  // Hours as a fraction. Without an oldest date it is 0, which counts as no wait and gives no
  // banner.
  const waited = oldestPendingAt ? (now - Date.parse(oldestPendingAt)) / HOUR_MS : 0
  // The first hour passes in silence: 59 minutes are about 0.98 and stay below the limit, while
  // exactly 1 hour shows the banner.
  if (pending === 0 || waited < 1) return undefined
  const hours = Math.floor(waited)
  // Compares the unrounded wait. At 19.9 hours the text says 19 and the banner still warns; at 20
  // it turns to danger, four hours before the limit named in the text.
  const isLate = waited >= 20
  const ending = isLate
    ? {
        en: 'the 24-hour limit is close, check the internet connection',
        ar: 'تقترب مهلة 24 ساعة، تأكد من اتصال الإنترنت',
      }
    : { en: 'the app resends them automatically', ar: 'يعيد البرنامج الإرسال تلقائيًا' }
  return {
    id: 'undelivered-invoices',
    tone: isLate ? 'danger' : 'warning',
    role: 'status',
    action: 'send-invoices',
    text: {
      en: `${pending} invoice(s) not yet delivered to ZATCA (oldest ${hours} h) — ${ending.en}`,
      ar: `${pending} فاتورة لم تصل لهيئة الزكاة بعد (أقدمها منذ ${hours} ساعة) — ${ending.ar}`,
    },
  }
}
