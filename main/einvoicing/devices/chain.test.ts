import { expect, test } from 'vitest'
import { startTestGateway } from '#main/testing/gateway/test-gateway.ts'
import { testInvoice } from '#main/testing/test-invoice.ts'
import { openOnboardedShop } from '#main/testing/test-onboarded-shop.ts'
import { dataOf } from '#main/testing/test-onboarding.ts'

test('the chain goes on after a restart', async () => {
  await using gateway = await startTestGateway()
  const shop = await openOnboardedShop(gateway)
  dataOf(await shop.einvoicing.manager.submitInvoice(shop.deviceId, testInvoice()))
  const again = await shop.restart()
  dataOf(await again.einvoicing.manager.submitInvoice(shop.deviceId, testInvoice()))
  expect(gateway.invoices('production').map(({ counter }) => counter)).toEqual([1, 2])
})
