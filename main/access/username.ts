/** The form in which a user name is stored and looked up. */
export const normalizeUsername = (username: string): string => username.trim().toLowerCase()
