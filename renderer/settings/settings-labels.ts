/*
 * English and Arabic texts for the settings page's heading and the header's direction button.
 */
import type { Label } from '#renderer/ui/language.ts'

export const settingsFields = {
  settingsTitle: { en: 'Settings', ar: 'الإعدادات' },
  switchDirection: { en: 'Switch LTR / RTL', ar: 'تبديل LTR / RTL' },
  administration: { en: 'Administration', ar: 'الإدارة' },
} satisfies Record<string, Label>
