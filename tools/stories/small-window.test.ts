/*
 * Walks through the Arabic pages as an owner would, in a window of 960 by 640, and measures the
 * layout as the browser renders it. Small functions are sent into the page as source text and
 * return plain values, such as text directions, positions or the parts that overflow. The steps
 * build on each other: staff and goods are created first, and the later pages show them.
 */
import { expect, test } from 'vitest'
import { temporaryFolder } from '#main/testing/temporary-folder.ts'
import { users } from '#renderer/access/users-labels.ts'
import { products } from '#renderer/catalog/product-labels.ts'
import { register } from '#renderer/sales/register/register-labels.ts'
import { getShellRoute } from '#renderer/shell/routes.ts'
import { common } from '#renderer/ui/common-labels.ts'
import { startApplication } from '../window/application.ts'
import { employ, signIn, stockShelves } from '../window/small-shop.ts'

test('an owner reads and fills the Arabic pages in the smallest window', async () => {
  await using application = await startApplication({ folder: temporaryFolder(), track: 'retail' })
  const { page } = application
  // Sends the function's source and calls it in the page, so it sees the page's globals but
  // nothing from this module or test.
  const measure = <Value>(inPage: () => Value) => page.evaluate<Value>(`(${inPage})()`)
  await employ(page)
  await page.reload()
  await page.resize(960, 640)

  await page.type('textbox', 'اسم المستخدم', 'nobody')
  await page.typeByHand('Tab', ...'wrong password', 'Enter')
  await page.see('Unable to continue')
  // The alert holds a text in each script, and each must run in its own direction whatever the
  // page's is.
  expect(await measure(directionsInAlert)).toEqual(['ltr', 'rtl'])

  await signIn(page)
  await stockShelves(page)
  await page.click('button', getShellRoute('register').label.ar)
  await page.see(register.waitingForInput.ar)
  await page.press(...'6281000000010', 'Enter')
  await page.within('status', common.total.ar).see('6.50')
  // The same cart is measured at each width. 960 comes last, which leaves the window at its
  // smallest for the pages that follow.
  for (const width of [1280, 1136, 1135, 1024, 960]) {
    await page.resize(width, 640)
    await expect.poll(() => measure(partsOverTheEdge), { message: `${width} wide` }).toEqual([])
  }
  await page.press('F8', 'F8')
  await page.click('button', getShellRoute('products').label.ar)
  await page.click('button', products.createProduct.ar)
  const form = page.within('dialog', products.createProduct.ar)
  await form.click('textbox', 'السعر قبل الضريبة')
  await page.typeByHand(...'1,250.00')
  // The grouping comma has to be understood while typing: 1,250.00 plus 15% is 1,437.50.
  await form.see('1,437.50')
  await form.click('button', common.cancel.ar)

  await page.see('21.95')
  // One distinct position means that the decimal points of all prices stand in one line. An empty
  // table would give none and fail too.
  expect(await measure(placesOfShelfPricePoints)).toHaveLength(1)
  expect(await measure(scrollingParts)).toEqual(['table'])
  await page.click('button', products.catalogReferences.ar)
  await page.within('dialog', products.catalogReferences.ar).see('Green Valley')
  await page.press('Escape')

  await page.click('button', getShellRoute('audit').label.ar)
  await page.see('product.create')
  expect(await measure(scrollingParts)).toEqual(['table'])

  await page.click('button', getShellRoute('users').label.ar)
  await page.find('region', common.scrollable.ar)
  expect(await measure(partsOutOfReach)).toEqual([])
  await page.click('button', `Stock keeper ${users.custom.ar}`)
  await page.find('button', users.savePermissions.ar)
  // Ticks the first permission that is still free and leaves it unsaved while the list of users is
  // filtered.
  await measure(() => document.querySelector<HTMLElement>('[type=checkbox]:not(:checked)')?.click())
  await page.type('searchbox', users.searchUsers.ar, 'huda')
  await page.gone('@omar')
  expect(await measure(() => document.querySelectorAll('[type=checkbox]:checked').length)).toBe(5)
})

// these functions are serialized and run in the page, so they must not use outer variables

function directionsInAlert(): string[] {
  const parts = [...document.querySelectorAll('[role=alert] *')]
  // Only elements that begin with text of their own count; wrappers would add directions that
  // nobody reads.
  return parts.filter(part => part.firstChild instanceof Text).map(part => getComputedStyle(part).direction)
}

function placesOfShelfPricePoints(): number[] {
  const places = [...document.querySelectorAll('td:nth-child(7) [title]')].map(({ firstChild: price }) => {
    if (!(price instanceof Text)) throw new Error('The cell holds no price')
    const point = new Range()
    // The range covers just the point: in 21.95 it runs from 2 to 3. In a price without a point
    // the index would be -1, and setStart throws.
    point.setStart(price, price.data.indexOf('.'))
    point.setEnd(price, price.data.indexOf('.') + 1)
    // Rounded to whole pixels, so that fractions from text layout don't pass for different places.
    return Math.round(point.getBoundingClientRect().left)
  })
  return [...new Set(places)]
}

/** The cells of the cart that must be scrolled to sideways. */
function partsOverTheEdge(): string[] {
  const cells = [...document.querySelectorAll('.cart-table :is(th, td)')]
  const area = document.querySelector('.cart-table')?.parentElement?.getBoundingClientRect()
  // An empty list means that all is well, so a cart that isn't there must give something else.
  if (!area || cells.length === 0) return ['no cart']
  // Cells without width are hidden and don't count. One pixel of tolerance allows for rounding:
  // with an edge at 960, a cell ending at 960.6 fits and one ending at 962 is cut.
  const isCut = ({ width, left, right }: DOMRect) =>
    width > 0 && (left < area.left - 1 || right > area.right + 1)
  return cells.filter(cell => isCut(cell.getBoundingClientRect())).map(cell => cell.textContent)
}

/** What scrolls, but holds nothing that a key could focus. */
function partsOutOfReach(): string[] {
  // An element that scrolls can be reached by keyboard if it takes the focus itself or holds
  // something that does. The style is checked first, then whether the content really exceeds the
  // box, as a box with room to spare needs no scrolling.
  return [...document.querySelectorAll<HTMLElement>('main *')]
    .filter(part => /auto|scroll/.test(getComputedStyle(part).overflow) && part.tabIndex < 0)
    .filter(part => part.scrollHeight > part.clientHeight || part.scrollWidth > part.clientWidth)
    .filter(part => !part.querySelector('a, button, input, select, textarea, [tabindex="0"]'))
    .map(part => part.className)
}

/** The tag of the first child of each element that scrolls vertically. */
function scrollingParts(): (string | undefined)[] {
  // A box that may scroll but has no overflow is left out, so the result depends on the page
  // holding enough rows for the window's height.
  return [...document.querySelectorAll('main *')]
    .filter(part => getComputedStyle(part).overflowY === 'auto' && part.scrollHeight > part.clientHeight)
    .map(part => part.firstElementChild?.localName)
}
