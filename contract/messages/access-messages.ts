/** What the services for users and roles refuse, beside the default texts of the error codes. */
export const accessMessages = {
  usernameTaken: { en: 'That username is already in use.', ar: 'اسم المستخدم هذا مستخدم بالفعل.' },
  userNotFound: { en: 'The requested user was not found.', ar: 'المستخدم المطلوب غير موجود.' },
  disablingOneself: {
    en: 'You cannot disable your current administrator session.',
    ar: 'لا يمكنك تعطيل حسابك الذي تعمل به الآن.',
  },
  disablingPlatformUser: {
    en: 'This account cannot be disabled: the sales of online orders are recorded in its name.',
    ar: 'لا يمكن تعطيل هذا الحساب: تُسجَّل باسمه مبيعات الطلبات الأونلاين.',
  },
  rolesUnavailable: {
    en: 'One or more selected roles are unavailable.',
    ar: 'دور أو أكثر من الأدوار المختارة غير متاح.',
  },
  administratorRole: {
    en: 'Only an administrator can assign the administrator role.',
    ar: 'لا يعيّن دور مدير النظام إلا مدير نظام.',
  },
  administratorAccount: {
    en: 'Only an administrator can modify administrator accounts.',
    ar: 'لا يعدّل حسابات مديري النظام إلا مدير نظام.',
  },
  roleKeyTaken: { en: 'That role key is already in use.', ar: 'مفتاح الدور هذا مستخدم بالفعل.' },
  roleNotFound: { en: 'The requested role was not found.', ar: 'الدور المطلوب غير موجود.' },
  permissionsUnavailable: {
    en: 'One or more permissions are unavailable.',
    ar: 'صلاحية أو أكثر غير متاحة.',
  },
  passwordLength: {
    en: 'Password must be between 8 and 128 characters.',
    ar: 'يجب أن تتكون كلمة المرور من 8 إلى 128 حرفاً.',
  },
  ownUserMissing: {
    en: 'The current user could not be found.',
    ar: 'تعذر العثور على حسابك الذي تعمل به الآن.',
  },
  wrongPassword: { en: 'Current password is incorrect.', ar: 'كلمة المرور الحالية غير صحيحة.' },
  notSignedIn: { en: 'Sign in to continue.', ar: 'سجّل الدخول للمتابعة.' },
  otherTrackWithoutAdministrator: {
    en: 'The other business activity has no administrator yet, so nobody could sign in there. Ask your hosting provider to set the name and password of a first administrator, then try again.',
    ar: 'ليس للنشاط الآخر مسؤول بعد، فلن يتمكن أحد من الدخول إليه. اطلب من مزود الاستضافة تعيين اسم أول مسؤول وكلمة مروره، ثم حاول مرة أخرى.',
  },
} as const
