/*
 * Holds the texts of the setup, sign-in and startup pages in English and Arabic. Components pick
 * an entry by key and pass it to their translate function, which returns the text for the current
 * language.
 */
import { formMessages } from '#contract/messages/form-messages.ts'
import type { Label } from '#renderer/ui/language.ts'

/**
 * Some keys are reached by computed name: BootstrapPage reads auth[name] and auth[hint], so
 * "username", "displayName", "password", "confirmPassword" and the two hints must keep the names
 * used by its form fields. A search for "auth.displayName" will not find that use. "satisfies"
 * checks that each entry is a complete label yet keeps the exact keys, so a misspelt key fails to
 * compile. The numbers in the hints are mere text: changing them does not change what is accepted.
 * The mismatch message comes from the contract, so its wording is kept in one place.
 */
export const auth = {
  appName: { en: 'KOLVENPOS', ar: 'KOLVENPOS' },
  localWorkspace: { en: 'Local workspace', ar: 'مساحة العمل المحلية' },
  offlineFirst: { en: 'Offline-first', ar: 'يعمل دون اتصال' },
  operatorSignIn: { en: 'Operator sign-in', ar: 'تسجيل دخول المشغّل' },
  signIn: { en: 'Sign in', ar: 'تسجيل الدخول' },
  signingIn: { en: 'Signing in…', ar: 'جاري تسجيل الدخول…' },
  signInDescription: {
    en: 'Use your local employee account to access the operational workspace.',
    ar: 'استخدم حساب الموظف المحلي للوصول إلى مساحة العمل.',
  },
  username: { en: 'Username', ar: 'اسم المستخدم' },
  password: { en: 'Password', ar: 'كلمة المرور' },
  credentialsLocal: { en: 'Credentials are checked locally.', ar: 'يتم التحقق من بيانات الاعتماد محلياً.' },
  databaseReady: { en: 'The local database is ready.', ar: 'قاعدة البيانات المحلية جاهزة.' },
  firstRunSetup: { en: 'First-run setup', ar: 'إعداد أول تشغيل' },
  createAdministrator: { en: 'Create the first administrator', ar: 'إنشاء المسؤول الأول' },
  bootstrapDescription: {
    en: 'Set up the local administrator before any operator can sign in.',
    ar: 'أعد المسؤول المحلي قبل أن يتمكن أي مشغّل من تسجيل الدخول.',
  },
  displayName: { en: 'Display name', ar: 'الاسم المعروض' },
  confirmPassword: { en: 'Confirm password', ar: 'تأكيد كلمة المرور' },
  usernameHint: { en: 'Use at least 3 characters.', ar: 'استخدم 3 أحرف على الأقل.' },
  passwordHint: { en: 'Use 8–128 characters.', ar: 'استخدم 8–128 حرفاً.' },
  passwordsMismatch: formMessages.passwordsMismatch,
  creatingAdministrator: { en: 'Creating administrator…', ar: 'جاري إنشاء المسؤول…' },
  createAdministratorButton: { en: 'Create administrator', ar: 'إنشاء المسؤول' },
  bootstrapOnce: {
    en: 'This setup can only be completed once.',
    ar: 'يمكن إكمال هذا الإعداد مرة واحدة فقط.',
  },
  restoringSession: { en: 'Restoring local session…', ar: 'جاري استعادة الجلسة المحلية…' },
  checkingSetup: { en: 'Checking local setup…', ar: 'جاري التحقق من الإعداد المحلي…' },
  databaseUnavailable: { en: 'Database unavailable', ar: 'قاعدة البيانات غير متاحة' },
  setupNeedsAttention: { en: 'Local setup needs attention', ar: 'الإعداد المحلي يحتاج إلى مراجعة' },
  setupAttentionDescription: {
    en: 'The application could not complete its secure startup checks.',
    ar: 'تعذر على التطبيق إكمال فحوصات التشغيل الآمنة.',
  },
  unableToOpen: { en: 'Unable to open the workspace', ar: 'تعذر فتح مساحة العمل' },
  logout: { en: 'Logout', ar: 'تسجيل الخروج' },
  authWorkspace: { en: 'Authentication workspace', ar: 'مساحة المصادقة' },
} satisfies Record<string, Label>
