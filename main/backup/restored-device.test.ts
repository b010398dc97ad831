import { expect, onTestFinished, test } from 'vitest'
import { zatcaDevices } from '#main/einvoicing/tables.ts'
import { temporaryFolder } from '#main/testing/temporary-folder.ts'
import { insertDevice } from '#main/testing/test-e-invoice.ts'
import { openBackedUpShop } from './test-backed-up-shop.ts'

test('a shop that is restored from before its onboarding keeps its e-invoicing device', async () => {
  const folder = temporaryFolder()
  const shop = await openBackedUpShop(folder)
  const { id: backupId } = await shop.request('backup:create')
  const id = insertDevice(shop.db, { currentIcv: 7, lastPih: 'hash' })
  await shop.request('backup:restore', { backupId, confirmationPhrase: 'RESTORE' })
  await shop.relaunched

  const next = await openBackedUpShop(folder)
  onTestFinished(() => next.close())
  expect(next.db.select().from(zatcaDevices).all()).toMatchObject([{ id, currentIcv: 7, isActive: true }])
})
