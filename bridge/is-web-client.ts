/** Fixed when the page's script is loaded: the desktop window has its API before that. */
export const isWebClient = globalThis.desktopApi === undefined
