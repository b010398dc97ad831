/*
 * Runs the benchmarks one after another and prints their figures as lines of text. The browser,
 * the build and the big shop are prepared first, and that one shop is handed to each measurement
 * that needs it.
 */
import { measureBackup } from './bench/backup.ts'
import { ensureBigShop } from './bench/big-shop/kept-file.ts'
import { installBigShop } from './bench/big-shop-window.ts'
import { measurePosting } from './bench/books/posting.ts'
import { measureTill } from './bench/books/till.ts'
import { measureCafeRegister } from './bench/cafe-register.ts'
import { measureCatalog } from './bench/catalog.ts'
import { measureCentralSync } from './bench/central-sync.ts'
import { measureSigning } from './bench/einvoice.ts'
import { measureBigShopEInvoices } from './bench/einvoicing/big-shop.ts'
import { measureOnboardedSales } from './bench/einvoicing/onboarded-sale.ts'
import { type Figure, lineOf } from './bench/figure.ts'
import { measureKitchenMemory } from './bench/kitchen.ts'
import { measureOnlineOrders } from './bench/online-orders.ts'
import { measureOpenOrders } from './bench/open-orders.ts'
import { measurePages } from './bench/pages.ts'
import { measurePhone } from './bench/phone.ts'
import { measurePrinting } from './bench/printing.ts'
import { measureReportAndReturns } from './bench/procurement-report.ts'
import { measurePurchases } from './bench/purchases.ts'
import { measureScanToLine } from './bench/register.ts'
import { measureSales } from './bench/sales.ts'
import { measureEntry } from './bench/script-size.ts'
import { measureService } from './bench/service.ts'
import { measureStocktake } from './bench/stocktake.ts'
import { measureWindow } from './bench/window.ts'
import { ensureBrowser } from './browser.ts'
import { buildWhenStale } from './build.ts'

ensureBrowser()
await buildWhenStale()
const bigShop = await ensureBigShop()
// Goes to stderr, so that redirecting stdout doesn't capture it among the figures.
console.error('Measuring; this takes about twelve minutes …')
// Wrapped in functions so that none starts before its turn; each is awaited before the next, or
// they would compete for the machine. `flat` accepts a single figure as well as a list.
for (const measure of [
  () => measureEntry(),
  () => measureService(),
  () => measureCatalog(),
  () => measureSales(bigShop),
  () => measurePurchases(bigShop),
  () => measureOpenOrders(),
  () => measureWindow(),
  () => measurePages(),
  () => measureScanToLine(),
  () => measureCafeRegister(),
  () => measureKitchenMemory(),
  () => measureSigning(),
  () => measureOnboardedSales(),
  () => measureBigShopEInvoices(bigShop),
  () => measureBackOffice(),
  () => measurePosting(bigShop),
  () => measureTill(bigShop),
  () => measurePrinting(),
  () => measureBackup(bigShop),
  () => measureOnlineOrders(bigShop),
  () => measurePhone(bigShop),
  () => measureCentralSync(bigShop),
])
  for (const figure of [await measure()].flat()) console.log(lineOf(figure))
// Ends the process even if a measurement has left something open. A measurement that throws stops
// the run before this line.
process.exit(0)

async function measureBackOffice(): Promise<Figure[]> {
  // `using` disposes of the installed shop on return and on failure, after both measurements have
  // finished with it.
  using shop = installBigShop(bigShop)
  return [...(await measureStocktake(shop)), ...(await measureReportAndReturns(shop))]
}
