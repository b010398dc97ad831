/*
 * Holds the English and Arabic texts for pairing a phone: those of the code, the server address
 * and the QR code, those for locking phones out, and the list of steps for the staff.
 */
import type { Label } from '#renderer/ui/language.ts'

/**
 * The six digits, the ten minutes and the single use are written into the texts here and again in
 * the steps below, so a change to the code's rules has to reach both. CodeExpiry puts its
 * countdown between two entries, giving for instance "Expires in: 09:59 · single use"; that is why
 * one ends in a colon and the other begins with a dot.
 */
export const pairing = {
  title: { en: 'Mobile app pairing', ar: 'ربط تطبيق الجوال' },
  description: {
    en: 'A single code — staff enter it in the mobile app with the server address to pair. Same Wi-Fi/LAN required.',
    ar: 'كود واحد فقط — يدخله الموظف في تطبيق الجوال مع عنوان الخادم لإتمام الربط. نفس الشبكة (Wi-Fi/LAN) مطلوبة.',
  },
  code: {
    en: 'Pairing code (6 digits — valid 10 min, single use)',
    ar: 'كود الاقتران (6 أرقام — صالح 10 دقائق، استخدام واحد)',
  },
  generating: { en: 'Generating…', ar: 'جارٍ التوليد…' },
  newCode: { en: 'New code', ar: 'كود جديد' },
  expired: { en: 'Code expired — generate a new one', ar: 'انتهت صلاحية الكود — ولّد كودًا جديدًا' },
  expiresIn: { en: 'Expires in:', ar: 'ينتهي خلال:' },
  singleUse: { en: '· single use', ar: '· استخدام واحد فقط' },
  copyCode: { en: 'Copy code', ar: 'نسخ الكود' },
  copied: { en: 'Copied', ar: 'تم النسخ' },
  address: { en: 'Server address (staff type this in mobile)', ar: 'عنوان الخادم (يدخله الموظف في الجوال)' },
  copyAddress: { en: 'Copy', ar: 'نسخ العنوان' },
  running: { en: '● Server running', ar: '● الخادم يعمل' },
  stopped: {
    en: '● Server stopped — restart the cashier app',
    ar: '● الخادم متوقف — أعد تشغيل الكاشير',
  },
  qr: { en: 'QR code (alternative — same pairing)', ar: 'رمز QR (بديل — نفس الربط)' },
  showQr: { en: 'Show QR', ar: 'عرض QR' },
  sameAsCode: {
    en: 'This QR is an alternative to the same code above',
    ar: 'هذا الـ QR بديل لنفس الكود أعلاه',
  },
  copyQr: { en: 'Copy QR text', ar: 'نسخ نص QR' },
  qrOptional: { en: 'Optional — the code above is enough to pair', ar: 'اختياري — الكود أعلاه يكفي للربط' },
  lostPhone: {
    en: 'Has a phone been lost? Lock all phones out, and pair the others again.',
    ar: 'هل فُقد جوال؟ افصل كل الجوالات، ثم اربط البقية من جديد.',
  },
  lockOut: { en: 'Lock all phones out', ar: 'فصل كل الجوالات' },
  lockOutQuestion: {
    en: 'No phone will see the shop until it is paired again.',
    ar: 'لن يرى أي جوال بيانات المحل حتى يُربط من جديد.',
  },
  lockedOut: { en: 'All phones are locked out.', ar: 'تم فصل كل الجوالات.' },
} satisfies Record<string, Label>

/**
 * The order counts, as each text carries its own number. A step put in between means renumbering
 * those after it in both languages, with Arabic digits in the Arabic text. The third step speaks
 * of the address "above", so the list belongs below it.
 */
export const PAIRING_STEPS: readonly Label[] = [
  { en: '1) Same Wi-Fi on desktop & phone', ar: '١) نفس الواي-فاي على الكاشير والجوال' },
  {
    en: '2) On mobile: Settings → Pair phone with desktop',
    ar: '٢) في الجوال: الإعدادات → اقتران الجوال بالكاشير',
  },
  {
    en: '3) Enter the server address above + the 6-digit code',
    ar: '٣) أدخل عنوان الخادم أعلاه + الكود المكوّن من 6 أرقام',
  },
  {
    en: '4) Tap Pair. Single-use code, expires in 10 minutes.',
    ar: '٤) اضغط اقتران. الكود لمرة واحدة وينتهي خلال 10 دقائق.',
  },
]
