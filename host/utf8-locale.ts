/**
 * What a program's environment needs on Linux to take Arabic. In a locale without UTF-8, zenity refuses such
 * arguments, and the browser silently drops a chosen file with such a name.
 */
export function utf8Locale({ LC_ALL, LC_CTYPE, LANG }: NodeJS.ProcessEnv): Record<string, string> {
  return /utf-?8/i.test(LC_ALL || LC_CTYPE || LANG || '') ? {} : { LC_ALL: 'C.UTF-8' }
}
