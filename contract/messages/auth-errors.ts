import type { Label } from '#common/label.ts'
import type { AuthErrorCode } from '../error-payload.ts'

/** The default text of every error code, in both languages. */
export const authErrors: Readonly<Record<AuthErrorCode, Label>> = {
  AUTH_INVALID_CREDENTIALS: {
    en: 'Invalid username or password.',
    ar: 'اسم المستخدم أو كلمة المرور غير صحيحة.',
  },
  AUTH_LOCKED: {
    en: 'This account is temporarily locked. Try again later.',
    ar: 'هذا الحساب مقفل مؤقتاً. حاول مرة أخرى لاحقاً.',
  },
  AUTH_DISABLED: { en: 'This account is disabled.', ar: 'هذا الحساب معطل.' },
  AUTH_SESSION_EXPIRED: {
    en: 'Your session has expired. Sign in again.',
    ar: 'انتهت جلستك. سجّل الدخول مرة أخرى.',
  },
  AUTH_FORBIDDEN: {
    en: 'You do not have permission to perform this action.',
    ar: 'ليس لديك صلاحية لتنفيذ هذا الإجراء.',
  },
  AUTH_BOOTSTRAP_CLOSED: {
    en: 'Administrator setup is already complete.',
    ar: 'إعداد المسؤول مكتمل بالفعل.',
  },
  AUTH_SAFE_STORAGE_UNAVAILABLE: {
    en: 'Session restore is unavailable on this device. Sign in to continue.',
    ar: 'استعادة الجلسة غير متاحة على هذا الجهاز. سجّل الدخول للمتابعة.',
  },
  VALIDATION_FAILED: { en: 'Check the highlighted fields.', ar: 'تحقق من الحقول المظللة.' },
  DATABASE_UNAVAILABLE: {
    en: 'The local database is unavailable.',
    ar: 'قاعدة البيانات المحلية غير متاحة.',
  },
  AUTH_LAST_ADMIN: {
    en: 'At least one active administrator must remain.',
    ar: 'يجب أن يبقى مسؤول واحد نشط على الأقل.',
  },
  AUTH_ROLE_PROTECTED: {
    en: 'System roles are protected from this action.',
    ar: 'أدوار النظام محمية من هذا الإجراء.',
  },
  AUTH_NOT_FOUND: { en: 'The requested record was not found.', ar: 'السجل المطلوب غير موجود.' },
}
