// Run by killed-posting.test.ts, which kills this process while passes post what it sells, buys and counts.

import { writeSync } from 'node:fs'
import { openChildShop } from '#main/testing/child-shop.ts'
import { buy } from '#main/testing/test-purchase.ts'
import { returnGoods, sell } from '#main/testing/test-sale.ts'

const [file = '', tea = '', supplierId = ''] = process.argv.slice(2)
const shop = openChildShop(file)
for (;;) {
  const passes = [shop.request('accounting:reconcile'), shop.request('accounting:reconcile')]
  const sale = await sell(shop, [{ productId: tea, quantity: 2 }])
  const more = [returnGoods(shop, sale, { [tea]: 1 }), buy(shop, supplierId, [{ productId: tea }])]
  await shop.request('inventory:issue', { productId: tea, quantity: 1 })
  await Promise.all([...passes, ...more])
  writeSync(1, '.\n')
}
