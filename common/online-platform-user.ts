/** The account in whose name sales of the ordering platform are recorded. */
export const ONLINE_PLATFORM_USERNAME = 'online-platform'
