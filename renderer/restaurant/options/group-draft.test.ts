/*
 * Checks the path from an editor's draft to a stored option group. Drafts are built by hand or
 * with `draftOf`, turned into a request by `groupRequest` and, except in the price test, sent to a
 * shop that the test opens for itself. The expectations are therefore on what the shop returns,
 * not just on the request.
 */
import { expect, test } from 'vitest'
import { openTestShop } from '#main/testing/test-shop.ts'
import { amountOutOfRange } from '#renderer/ui/amount-limit.ts'
import { draftOf, draftOver, groupRequest, NEW_GROUP, shownName } from './group-draft.ts'

const row = (key: number, name: string, price: string) => ({ key, name, price, isActive: true })

test('a new group is saved with its named options, in the order of the rows', async () => {
  const shop = await openTestShop()
  // Of these four rows three are saved: the second has a blank name and is dropped together with
  // its price of 9. An empty price and a lone `.` both count as 0. The sort order is given after
  // the blank row is gone, so it runs 0, 1, 2 without a gap.
  const draft = {
    ...NEW_GROUP,
    typedName: { text: ' الحجم ', direction: 'rtl' },
    rows: [row(0, ' كبير ', '4.5'), row(1, ' ', '9'), row(2, 'صغير', ''), row(3, 'وسط', '.')],
  } as const
  expect(await shop.request('modifiers:save-group', groupRequest(draft))).toMatchObject({
    name: 'الحجم',
    nameAr: null,
    selectionType: 'multiple',
    required: false,
    maxSelect: null,
    isActive: true,
    options: [
      { name: 'كبير', price: 4.5, sortOrder: 0 },
      { name: 'صغير', price: 0, sortOrder: 1 },
      { name: 'وسط', price: 0, sortOrder: 2 },
    ],
  })
})

test('saving keeps what the editor does not show', async () => {
  const shop = await openTestShop()
  const before = await shop.request('modifiers:save-group', {
    name: 'Extras',
    nameAr: 'إضافات',
    maxSelect: 2,
    sortOrder: 7,
    isActive: false,
    options: [
      { name: 'Syrup', nameAr: 'شراب', price: 2.25, sortOrder: 0, isActive: false },
      { name: 'Cream', sortOrder: 1 },
    ],
  })
  await shop.request('modifiers:save-group', groupRequest({ ...draftOf(before), required: true }))

  // Only the ids of the options may differ after the save; the hidden fields, such as `maxSelect`
  // 2 and `sortOrder` 7, must come back as they were.
  const options = before.options.map(option => ({ ...option, id: expect.any(String) }))
  expect(await shop.request('modifiers:list-groups')).toEqual([{ ...before, required: true, options }])
})

test('an edit from a page that was opened earlier keeps the prices that were changed since', async () => {
  const { request } = await openTestShop()
  const opened = await request('modifiers:save-group', {
    name: 'Size',
    options: [{ name: 'Large', price: 4 }],
  })
  const raised = { ...draftOf(opened), rows: [row(0, 'Large', '5')] }
  const stored = await request('modifiers:save-group', groupRequest(raised))
  // Built from `opened`, so its row still says 4. `draftOver` starts from `stored`, where the
  // price is 5, and lays only the changed name on top; sending `renamed` directly would set the
  // price back to 4.
  const renamed = { ...draftOf(opened), typedName: { text: 'Cup', direction: 'ltr' } } as const
  expect(await request('modifiers:save-group', groupRequest(draftOver([], renamed, stored)))).toMatchObject({
    name: 'Cup',
    options: [{ name: 'Large', price: 5 }],
  })
})

// The Arabic name is edited only when the group has one and the screen is right-to-left. Otherwise
// the text goes to `name`, whatever its script: with `Size` alone, typing `الحجم` replaces `name`
// and leaves `nameAr` null.
test.each([
  // name, Arabic name; the screen, what it shows, what is typed; both names afterwards
  ['Size', 'الحجم', 'rtl', 'الحجم', 'المقاس', ['Size', 'المقاس']],
  ['Size', 'الحجم', 'ltr', 'Size', 'Cup', ['Cup', 'الحجم']],
  ['Size', '', 'rtl', 'Size', 'الحجم', ['الحجم', null]],
  ['Size', '', 'rtl', 'Size', 'Cup', ['Cup', null]],
  ['الحجم', '', 'rtl', 'الحجم', 'المقاس', ['المقاس', null]],
  ['الحجم', '', 'ltr', 'الحجم', 'Size', ['Size', null]],
] as const)(
  '"%s" / "%s" in %s shows as %s and is renamed to %s',
  async (name, nameAr, direction, shown, text, names) => {
    const shop = await openTestShop()
    const draft = draftOf(await shop.request('modifiers:save-group', { name, nameAr }))
    expect(shownName(draft, direction)).toBe(shown)

    const request = groupRequest({ ...draft, typedName: { text, direction } })
    const saved = await shop.request('modifiers:save-group', request)
    expect([saved.name, saved.nameAr]).toEqual(names)
  },
)

// One price is below zero and the other too large. `groupRequest` throws while it builds the
// request, so this test needs no shop.
test.each(['-1', '1000000000'])('the extra price %s is refused', price => {
  expect(() => groupRequest({ ...NEW_GROUP, rows: [row(0, 'كبير', price)] })).toThrow(amountOutOfRange.en)
})
