/** What the rules of a form say when they are broken. The schemas use the English text; the screens know both. */
export const formMessages = {
  username: {
    en: 'A username has 3 to 64 characters.',
    ar: 'يتكون اسم المستخدم من 3 إلى 64 حرفاً.',
  },
  usernameSigns: {
    en: 'Use letters, numbers, dots, underscores, or hyphens.',
    ar: 'استخدم الحروف والأرقام والنقاط والشرطات فقط.',
  },
  displayName: {
    en: 'A display name has 2 to 120 characters.',
    ar: 'يتكون الاسم المعروض من حرفين إلى 120 حرفاً.',
  },
  password: {
    en: 'A password has 8 to 128 characters.',
    ar: 'تتكون كلمة المرور من 8 إلى 128 حرفاً.',
  },
  passwordsMismatch: { en: 'Passwords do not match.', ar: 'كلمتا المرور غير متطابقتين.' },
  roles: { en: 'Choose 1 to 20 roles.', ar: 'اختر من دور واحد إلى 20 دوراً.' },
  roleKey: {
    en: 'A role key has 2 to 64 characters: small letters a to z, digits, dots, underscores and hyphens.',
    ar: 'يتكون مفتاح الدور من 2 إلى 64 رمزاً: حروف إنجليزية صغيرة وأرقام ونقاط وشرطات.',
  },
  roleName: { en: 'A role name has 2 to 80 characters.', ar: 'يتكون اسم الدور من حرفين إلى 80 حرفاً.' },
  roleDescription: {
    en: 'The details have 2 to 240 characters.',
    ar: 'تتكون التفاصيل من حرفين إلى 240 حرفاً.',
  },
  search: { en: 'Search for at most 120 characters.', ar: 'ابحث بما لا يزيد على 120 حرفاً.' },
} as const
