/*
 * Sets up a test shop with accounting switched on at zero opening balances, and gives tests a
 * short way to post manual entries and build attachments. Entries go through the same request
 * channel as in the application, so its checks apply to them too.
 */
import type { AttachmentInput, ManualEntryInput } from '#contract/accounting-entries.ts'
import { openTestShop, type TestShopOptions } from '#main/testing/test-shop.ts'
import { inRiyadh } from '#main/testing/time-zone.ts'

/** A shop in Riyadh whose books have begun with nothing in them. */
export async function openEmptyBooks(options?: TestShopOptions) {
  inRiyadh()
  const shop = await openTestShop(options)
  // Comes before any posting, since postManual refuses while accounting is off.
  await shop.request('accounting:enable', { openingCash: 0, openingBank: 0 })
  const ids = new Map((await shop.request('accounting:accounts')).map(({ code, id }) => [code, id]))
  /** Posts an entry on accounts given by their codes. Credits are negative. */
  const post = (date: string, amounts: Record<string, number>, fields: Partial<ManualEntryInput> = {}) => {
    // An amount of 115 becomes debit 115 and credit 0, and -115 the reverse. An unknown code is
    // sent as if it were an id, which lets a test provoke the refusal. Keys that are plain
    // integers come out in ascending order, however they were written.
    const lines = Object.entries(amounts).map(([code, amount]) => ({
      accountId: ids.get(code) ?? code,
      debit: Math.max(amount, 0),
      credit: Math.max(-amount, 0),
    }))
    // The fields come last, so they can replace the description or even the lines, for example to
    // put two lines on one account.
    return shop.request('accounting:post-manual', { date, description: 'Entry', lines, ...fields })
  }
  return { ...shop, post, ids }
}

export const invoiceOf = (
  mimeType: AttachmentInput['mimeType'],
  content: string | Buffer,
  fileName = 'invoice',
): AttachmentInput => ({ fileName, mimeType, dataBase64: Buffer.from(content).toString('base64') })
export const PDF = invoiceOf('application/pdf', '%PDF-1')
