/*
 * Holds the texts of the backup screens in English and Arabic. Components pass an entry to the `t`
 * they get from `useT`, rather than writing text themselves. One table is keyed by the message,
 * the other by the kind of a backup, so that a record's `kind` finds its badge directly.
 */
import type { BackupKind } from '#contract/backup.ts'
import type { Label } from '#renderer/ui/language.ts'

/**
 * `satisfies` checks that each entry is a `Label` but keeps the exact keys, so a misspelt name
 * such as `backups.histroy` fails to compile. `{detail}` in `created` is a placeholder and has to
 * stay in both languages. The limits in `intervalRange` and `retainRange` are plain text, while
 * the form checks against the contract's schema: whoever changes a limit there must change both
 * languages here.
 */
export const backups = {
  noPermission: {
    en: 'You do not have permission to view backups.',
    ar: 'ليس لديك صلاحية عرض النسخ الاحتياطية.',
  },
  databaseBackup: { en: 'Database backup', ar: 'نسخ قاعدة البيانات' },
  description: {
    en: 'Manual backups, automatic policy, validation, and restore with confirmation.',
    ar: 'نسخ يدوية، وسياسة تلقائية، والتحقق، والاستعادة مع التأكيد.',
  },
  createBackup: { en: 'Create backup', ar: 'إنشاء نسخة' },
  creating: { en: 'Creating backup…', ar: 'جاري إنشاء النسخة…' },
  created: {
    en: 'Backup created in {detail}. Every copy lies on this computer: keep one elsewhere too, such as on a USB drive.',
    ar: 'أُنشئت النسخة الاحتياطية في {detail}. كل النسخ محفوظة على هذا الجهاز، فاحتفظ بنسخة خارجه أيضًا، على ذاكرة USB مثلًا.',
  },

  automaticBackup: { en: 'Automatic backup', ar: 'النسخ التلقائي' },
  runOnStartup: {
    en: 'Run automatic backups on startup when due',
    ar: 'تشغيل النسخ التلقائي عند البدء عند الاستحقاق',
  },
  intervalHours: { en: 'Interval (hours)', ar: 'الفاصل (ساعات)' },
  intervalRange: {
    en: 'Enter a whole number from 1 to 168.',
    ar: 'أدخل عدداً صحيحاً من 1 إلى 168.',
  },
  retainAutomatic: { en: 'Retain automatic backups', ar: 'الاحتفاظ بالنسخ التلقائية' },
  retainRange: { en: 'Enter a whole number from 1 to 100.', ar: 'أدخل عدداً صحيحاً من 1 إلى 100.' },
  lastAutomatic: { en: 'Last automatic backup', ar: 'آخر نسخة تلقائية' },
  savePolicy: { en: 'Save backup policy', ar: 'حفظ سياسة النسخ' },
  policySaved: { en: 'Automatic backup settings saved.', ar: 'تم حفظ إعدادات النسخ التلقائي.' },

  history: { en: 'Backup history', ar: 'سجل النسخ' },
  noBackupsYet: { en: 'No backups yet.', ar: 'لا توجد نسخ بعد.' },
  createdAt: { en: 'Created', ar: 'تاريخ الإنشاء' },
  size: { en: 'Size', ar: 'الحجم' },
  by: { en: 'By', ar: 'بواسطة' },
  system: { en: 'System', ar: 'النظام' },
  otherFolder: { en: 'other folder', ar: 'مجلد آخر' },
  otherFolderIs: {
    en: 'Backups marked “other folder” lie in:',
    ar: 'النسخ المشار إليها بعبارة «مجلد آخر» محفوظة في:',
  },
  validate: { en: 'Validate', ar: 'تحقق' },
  validating: { en: 'Validating…', ar: 'جاري التحقق…' },
  validationPassed: { en: 'Validation passed.', ar: 'نجح التحقق.' },

  restoreConfirmation: { en: 'Restore confirmation', ar: 'تأكيد الاستعادة' },
  restoreWarning: {
    en: 'Restoring replaces the live database and restarts the app. Type RESTORE to continue.',
    ar: 'الاستعادة تستبدل قاعدة البيانات الحية وتعيد تشغيل التطبيق. اكتب RESTORE للمتابعة.',
  },
  restore: { en: 'Restore', ar: 'استعادة' },
  restoring: { en: 'Restoring the database…', ar: 'جاري استعادة قاعدة البيانات…' },
  restarting: {
    en: 'Database restore started. The application will restart.',
    ar: 'بدأت استعادة قاعدة البيانات. سيُعاد تشغيل التطبيق.',
  },
} satisfies Record<string, Label>

/**
 * The `Record` type demands a label for every `BackupKind`, so adding a kind to the contract stops
 * compilation here until it has one, and the badge in the history can't come up without a text.
 */
export const backupKinds: Record<BackupKind, Label> = {
  manual: { en: 'manual', ar: 'يدوية' },
  automatic: { en: 'automatic', ar: 'تلقائية' },
}
