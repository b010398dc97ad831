/*
 * Covers the reading side: the list with its filters, single documents, the stored supplier
 * snapshot, the report and the permissions. Each test opens its own shop and makes its documents
 * through requests. Snapshots that today's requests wouldn't write are put straight into the
 * table.
 */
import { expect, test } from 'vitest'
import { updateRow } from '#main/runtime/index.ts'
import { testClock } from '#main/testing/test-clock.ts'
import { buy, createSupplier, returnToSupplier } from '#main/testing/test-purchase.ts'
import { signInWith } from '#main/testing/test-role.ts'
import { purchases } from '../tables.ts'
import { pdfOf } from '../test-files.ts'
import { openBuyingShop } from './test-buying.ts'

test('the list filters, searches and pages, newest first, and each document keeps what is its own', async () => {
  // stopped, so that only the order of writing tells the documents apart
  using _ = testClock()
  const shop = await openBuyingShop()
  const { tea, supplierId, request } = shop
  const farm = await createSupplier(shop, { name: 'Farm' })
  const first = await buy(shop, supplierId, [{ productId: tea, quantity: 2 }], { attachments: [pdfOf()] })
  const second = await buy(shop, farm, [{ productId: tea }], { payments: [{ method: 'cash', amount: 4 }] })
  const returned = await returnToSupplier(shop, first, { [tea]: 1 })
  // The rename comes after the purchase, so a search shows whether it looks at the supplier's
  // present name. It does: Farm finds nothing below.
  await request('suppliers:update', { supplierId: farm, name: '100% Dates' })

  // The percent sign is searched for as a plain character. As a wildcard, 0% would match the zeros
  // in every document number and find all three. The total counts all matches, not just the page,
  // so page 2 holds one item of 3.
  for (const [query, found, total] of [
    [{}, [returned, second, first], 3],
    [{ kind: 'purchase' }, [second, first], 2],
    [{ kind: 'return', supplierId }, [returned], 1],
    [{ supplierId: farm }, [second], 1],
    [{ search: 'ret-0' }, [returned], 1],
    [{ search: 'valley', kind: 'purchase' }, [first], 1],
    [{ search: '0%' }, [second], 1],
    [{ search: 'Farm' }, [], 0],
    [{ page: 2, pageSize: 2 }, [first], 3],
  ] as const)
    expect(await request('purchases:list', query), JSON.stringify(query)).toMatchObject({
      items: found.map(({ id }) => ({ id })),
      total,
    })

  // Only what is looked up anew has changed. The second purchase has the new supplier name but
  // still the old snapshot, and the first owes 23.00 - 11.50 = 11.50 with one of its two units
  // left to return.
  expect((await request('purchases:list', {})).items).toEqual([
    returned,
    { ...second, supplier: { id: farm, name: '100% Dates' } },
    { ...first, balanceDue: 11.5, lines: [{ ...first.lines[0], returnableQuantity: 1 }] },
  ])
  expect(first.attachments).toMatchObject([{ fileName: 'invoice.pdf', sizeBytes: 8 }])
  await expect(request('purchases:get', 'unknown')).rejects.toMatchObject({
    code: 'AUTH_NOT_FOUND',
    message: 'The requested purchase was not found.',
  })
})

// The cases are no snapshot, JSON that is cut off, an object with a wrong type, and JSON that
// isn't an object. None of them may keep the purchase out of the list.
test.for([null, '{"id":', '{"name":7}', '"text"'])('the stored snapshot %s reads as none', async json => {
  const shop = await openBuyingShop()
  const { id } = await buy(shop, shop.supplierId, [{ productId: shop.tea }])
  shop.db.transaction(tx => updateRow(tx, purchases, id, { supplierSnapshotJson: json }))
  expect((await shop.request('purchases:list', {})).items).toMatchObject([{ id, supplierSnapshot: null }])
})

/** From before an e-mail address, a balance and the address's additional number were asked for. */
const OLD_SNAPSHOT = `{"id":"s1","name":"Green Valley","phone":"0554001122","profile":{"legalName":"Green Valley Ltd",
"entityType":"company","vatStatus":"registered","vatNumber":"300456789100003","country":"SA","city":"Riyadh",
"district":"Al Sulay","street":"Al Kharj Road","buildingNumber":"3120","postalCode":"14322"},"isActive":true}`

test('the supplier of an old purchase stays readable, though a supplier of today has more fields', async () => {
  const shop = await openBuyingShop()
  const { id } = await buy(shop, shop.supplierId, [{ productId: shop.tea }])
  shop.db.transaction(tx => updateRow(tx, purchases, id, { supplierSnapshotJson: OLD_SNAPSHOT }))
  const { supplierSnapshot } = await shop.request('purchases:get', id)
  // What was stored comes back unchanged, and the fields it lacks are filled in: null for the
  // e-mail address, an empty text for the additional number.
  expect(supplierSnapshot).toMatchObject(JSON.parse(OLD_SNAPSHOT))
  expect(supplierSnapshot).toMatchObject({ email: null, profile: { additionalNumber: '' } })
})

test('the headline figures start at zero, and what is owed to a disabled supplier is not outstanding', async () => {
  const shop = await openBuyingShop()
  const report = () => shop.request('purchases:report')
  // Six zeros mean that sums over no rows come out as 0 and not as null.
  expect(Object.values(await report())).toEqual([0, 0, 0, 0, 0, 0])
  await buy(shop, shop.supplierId, [{ productId: shop.tea }])
  await shop.request('suppliers:disable', shop.supplierId)
  // Disabling the supplier takes the 11.50 out of the outstanding amount, while the purchase stays
  // in the count and the total.
  expect(await report()).toMatchObject({ purchaseCount: 1, totalPurchases: 11.5, totalOutstanding: 0 })
})

// The five flags follow the order of the five requests below: list, get, report, complete, return.
test.for([
  ['purchases.read', [true, true, true, false, false]],
  ['purchases.complete', [false, false, false, true, false]],
  ['purchases.return', [false, false, false, false, true]],
] as const)('%s opens its own channels and no others', async ([permission, allowed]) => {
  const shop = await openBuyingShop()
  const lines = [{ productId: shop.tea }]
  // Bought before the sign-in, because two of the three permissions couldn't make the purchase
  // that the others read or return.
  const purchase = await buy(shop, shop.supplierId, lines)
  await signInWith(shop, permission)
  // Settling all of them lets a refused request stand beside the allowed ones instead of ending
  // the test.
  const answers = await Promise.allSettled([
    shop.request('purchases:list', {}),
    shop.request('purchases:get', purchase.id),
    shop.request('purchases:report'),
    buy(shop, shop.supplierId, lines),
    returnToSupplier(shop, purchase, { [shop.tea]: 1 }),
  ])
  // A success becomes true and a failure its code, so a request that fails for another reason than
  // the permission doesn't pass as forbidden.
  expect(answers.map(answer => answer.status === 'fulfilled' || answer.reason.code)).toEqual(
    allowed.map(isAllowed => isAllowed || 'AUTH_FORBIDDEN'),
  )
})
