/** Why the application doesn't start, and what to do. The detail is a folder. */
export const startMessages = {
  diskFull: {
    en: 'The disk is full, so the shop cannot open. Nothing is lost. Delete files that nobody needs or move them to another disk, and start again. The data of the shop are in this folder, where nothing may be deleted: {detail}',
    ar: 'القرص ممتلئ، لذلك تعذر فتح المحل. لم تُفقد أي بيانات. احذف الملفات التي لا تحتاج إليها أو انقلها إلى قرص آخر، ثم شغّل التطبيق من جديد. بيانات المحل في هذا المجلد، فلا تحذف منه شيئاً: {detail}',
  },
  dataInUse: {
    en: 'Another program is using the data of the shop. Close it and start again. It may be a backup, a synchronisation or a virus scan. The data are in this folder: {detail}',
    ar: 'يستخدم برنامج آخر بيانات المحل. أغلقه ثم شغّل التطبيق من جديد. قد يكون برنامج نسخ احتياطي أو مزامنة أو فحص فيروسات. البيانات في هذا المجلد: {detail}',
  },
  folderNotWritable: {
    en: 'The application may not write to the folder with the data of the shop. Give your user the right to change this folder and all that is in it, and start again: {detail}',
    ar: 'لا يملك التطبيق صلاحية الكتابة في مجلد بيانات المحل. امنح المستخدم صلاحية تعديل هذا المجلد وكل ما فيه، ثم شغّل التطبيق من جديد: {detail}',
  },
  filesMissing: {
    en: 'Files of the application are missing. A virus scanner may have removed them: restore them there and allow them, or download the application again and extract it over its folder. The data of the shop are kept.',
    ar: 'بعض ملفات التطبيق مفقودة، وربما أزالها برنامج مكافحة الفيروسات. استعدها من هناك واسمح بها، أو نزّل التطبيق من جديد واستخرجه فوق مجلده. تبقى بيانات المحل محفوظة.',
  },
  browserForbidden: {
    en: 'The window cannot be shown, because a policy of this computer forbids the application to control the browser. Ask whoever manages the computer to allow remote debugging and developer tools for Edge, Chrome or Chromium (the policies "RemoteDebuggingAllowed" and "DeveloperToolsAvailability"), and start again.',
    ar: 'تعذر عرض النافذة لأن إحدى سياسات هذا الجهاز تمنع التطبيق من التحكم في المتصفح. اطلب من المسؤول عن الجهاز السماح بالتصحيح عن بُعد وأدوات المطور في متصفح Edge أو Chrome أو Chromium (السياستان RemoteDebuggingAllowed وDeveloperToolsAvailability)، ثم شغّل التطبيق من جديد.',
  },
  browserBlocked: {
    en: 'The window cannot be shown, because a policy of this computer blocks its page, which comes from this computer and not from the internet. Ask whoever manages the computer to add "kolvenpos.localhost" to the policy "URLAllowlist" for Edge, Chrome or Chromium, and start again.',
    ar: 'تعذر عرض النافذة لأن إحدى سياسات هذا الجهاز تحجب صفحتها، مع أنها تأتي من هذا الجهاز لا من الإنترنت. اطلب من المسؤول عن الجهاز إضافة kolvenpos.localhost إلى السياسة URLAllowlist لمتصفح Edge أو Chrome أو Chromium، ثم شغّل التطبيق من جديد.',
  },
  browserOccupied: {
    en: 'The browser shows something else first, such as a sign-in, and the window of the application does not come. If it asks for a company account, start again and sign in there. If that does not help, ask whoever manages the computer to let the browser start without it (the policies "BrowserSignin" and, for Edge, "HideFirstRunExperience").',
    ar: 'يعرض المتصفح شيئاً آخر أولاً، كصفحة تسجيل الدخول، ولا تظهر نافذة التطبيق. إذا طلب حساب الشركة فشغّل التطبيق من جديد وسجّل الدخول هناك، وإذا لم يفد ذلك فاطلب من المسؤول عن الجهاز السماح للمتصفح بالبدء من دونها (السياسة BrowserSignin، ومعها HideFirstRunExperience لمتصفح Edge).',
  },
  browserSilent: {
    en: 'The browser that shows the window does not answer. Restart the computer. If that does not help, ask whoever manages it to allow the policy "RemoteDebuggingAllowed" for Edge, Chrome or Chromium.',
    ar: 'المتصفح الذي يعرض النافذة لا يستجيب. أعد تشغيل الجهاز، وإذا تكرر ذلك فاطلب من المسؤول عنه السماح بالسياسة RemoteDebuggingAllowed لمتصفح Edge أو Chrome أو Chromium.',
  },
  unknown: {
    en: "The application could not start. Restart the computer. If that doesn't help, send this text to support:",
    ar: 'تعذر تشغيل التطبيق. أعد تشغيل الجهاز، وإذا تكرر ذلك فتواصل مع الدعم وأرسل له النص التالي:',
  },
} as const
