/** The code of a new menu item or supply, whose forms ask for none: the time in base 36 makes it unique. */
export const generatedSku = (prefix: 'MENU' | 'SUP', nowMs = Date.now()): string =>
  `${prefix}-${nowMs.toString(36).toUpperCase()}`
