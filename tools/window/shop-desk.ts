import type { Page } from './page.ts'

/** What was counted at the end of the first shift and of the first cash session. */
export const FIRST_COUNT = 497.5

/** Leaves a closed and an open shift, and the same of the drawer; the owner must be signed in. */
export async function openTheDesk(page: Page): Promise<void> {
  await page.evaluate(`(${openInPage})(${FIRST_COUNT})`)
}

/** Serialized and run in the page, so it must not use outer variables. */
async function openInPage(firstCount: number): Promise<void> {
  if (!desktopApi) throw new Error('The page has no desktop API')
  const { cash, shifts } = desktopApi
  const firstShift = await shifts.start({ openingCash: 500 })
  await shifts.end({ shiftId: firstShift.id, actualCash: firstCount })
  await shifts.start({ openingCash: 300 })

  const firstSession = await cash.open({ openingBalance: 1500 })
  await cash.transact({
    sessionId: firstSession.id,
    kind: 'withdrawal',
    amount: 1005,
    reference: 'BANK-0412',
  })
  await cash.close({ sessionId: firstSession.id, actualBalance: firstCount })
  const { id: sessionId } = await cash.open({ openingBalance: firstCount })
  await cash.transact({ sessionId, kind: 'deposit', amount: 12_000 })
  await cash.transact({ sessionId, kind: 'expense', amount: 115, reference: 'فاتورة مواد تنظيف 2291' })
  await cash.transact({ sessionId, kind: 'adjustment', amount: -3.25 })
}
