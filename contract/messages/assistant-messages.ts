/** Why the assistant gave no answer. */
export const assistantMessages = {
  assistantOff: { en: 'AI is not enabled in settings', ar: 'المساعد الذكي غير مفعّل في الإعدادات' },
  assistantWithoutKey: {
    en: 'AI client not configured (missing API key)',
    ar: 'لم يُضبط المساعد الذكي بعد (مفتاح API غير موجود)',
  },
  assistantKeyRefused: {
    en: 'Authentication failed: Invalid API key',
    ar: 'فشل التحقق: مفتاح API غير صحيح',
  },
  assistantUnreachable: {
    en: 'Cannot connect to OmniRoute. Ensure it is running.',
    ar: 'تعذر الاتصال بخدمة OmniRoute. تأكد من أنها تعمل.',
  },
  assistantTimeout: { en: 'Request timed out', ar: 'انتهت مهلة الطلب' },
  assistantModelUnknown: {
    en: 'Model "{detail}" not found or invalid',
    ar: 'النموذج «{detail}» غير موجود أو غير صالح',
  },
  assistantNoAnswer: {
    en: 'No completion returned from AI provider',
    ar: 'لم يُرجع مزود الذكاء الاصطناعي أي إجابة',
  },
  assistantFailed: { en: 'Unknown AI request error', ar: 'خطأ غير معروف في طلب المساعد الذكي' },
} as const
