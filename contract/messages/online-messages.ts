/** What the connection to the ordering platform refuses. */
export const onlineMessages = {
  serverWithoutHttps: {
    wording: 'ar',
    en: 'The server address must start with https://.',
    ar: 'رابط الخادم يجب أن يبدأ بـ https:// (Server URL must be https).',
  },
  ordersOfOtherBusiness: {
    en: 'The other business of this device receives these orders. Change to it and stop receiving there first.',
    ar: 'يستقبل النشاط الآخر على هذا الجهاز هذه الطلبات. انتقل إليه وأوقف الاستقبال هناك أولًا.',
  },
  tokenNotStorable: {
    wording: 'ar',
    en: 'Secure storage is not available on this computer, so the token cannot be saved.',
    ar: 'التخزين الآمن غير متاح على هذا الجهاز، لا يمكن حفظ الرمز. (Secure storage unavailable.)',
  },
} as const
