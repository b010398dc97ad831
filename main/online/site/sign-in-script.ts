import type { AdminSession } from './ordering-platform.ts'

/** Where the site's pages look for their sign-in. */
export const signInScript = (address: string, { token, user }: AdminSession): string => `
  try {
    localStorage.setItem('staff_token', ${literal(token)})
    localStorage.setItem('staff_user', ${literal(JSON.stringify(user))})
  } catch {}
  location.replace(${literal(address)})`

/** A text that stays a text, wherever the script is written. */
const literal = (text: string): string =>
  JSON.stringify(text).replace(
    /[<\u2028\u2029]/g,
    sign => `\\u${sign.charCodeAt(0).toString(16).padStart(4, '0')}`,
  )
