/** As the platform writes times, which are compared as texts. */
export const platformTime = (isoTime: string): string => isoTime.slice(0, 19).replace('T', ' ')
