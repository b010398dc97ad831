/*
 * Holds the English and Arabic wording for the page shown while the shop is closed. The texts
 * follow the course of the examination: checking, reading, a sound file, and the ways on from
 * there.
 */
import type { Label } from '#renderer/ui/language.ts'

/**
 * `satisfies` checks that every entry is a `Label` but keeps the exact keys, so a misspelt
 * `closedShop.soud` fails to compile, which it wouldn't with a plain `Record<string, Label>`
 * annotation.
 */
export const closedShop = {
  closed: { en: 'The shop is closed', ar: 'المحل مغلق' },
  checking: { en: 'Checking the data file', ar: 'فحص ملف البيانات' },
  checkingMeans: {
    en: 'Part of it could not be read. Nothing is changed yet.',
    ar: 'تعذرت قراءة جزء منه. لم يتغير شيء بعد.',
  },
  reading: {
    en: 'Reading all of the file. With a lot of data this takes a few minutes.',
    ar: 'جارٍ قراءة الملف كاملاً. قد يستغرق ذلك بضع دقائق إذا كانت البيانات كبيرة.',
  },
  sound: { en: 'The data file is sound', ar: 'ملف البيانات سليم' },
  soundMeans: {
    en: 'All of it can be read again. Nothing is lost, and no backup is needed.',
    ar: 'يمكن قراءته كاملاً من جديد. لم يُفقد شيء، ولا حاجة إلى نسخة احتياطية.',
  },
  ifAgain: {
    en: 'A loose cable or a virus scanner can cause this. If it happens again, have the disk checked.',
    ar: 'قد يكون السبب كابلاً مرتخياً أو برنامج فحص فيروسات. إذا تكرر ذلك فاطلب فحص القرص.',
  },
  open: { en: 'Open the shop', ar: 'فتح المحل' },
  doesNotOpen: {
    en: 'It still does not open: find a backup',
    ar: 'ما زال لا يفتح: البحث عن نسخة احتياطية',
  },
  openAsItIs: { en: 'Open the shop as it is', ar: 'فتح المحل كما هو' },
} satisfies Record<string, Label>
