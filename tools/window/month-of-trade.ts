import { playMonth } from './corner-shop/play-month.ts'
import { prepareStore } from './installed-store.ts'

/**
 * Puts a corner shop with a month of trade into a data folder, before the application is started on it:
 * `await installMonthOfTrade(folder)`, then `startApplication({ folder })`.
 */
export const installMonthOfTrade = (folder: string): Promise<void> => playMonth(prepareStore(folder))
