/*
 * Assembles a whole shop around one database for a test, with fake printers and dialogs. A request
 * goes from the client to the router, which asks the access service who is acting, and on to the
 * handlers of the services. The background jobs of each shop join a list that one hook stops after
 * the tests.
 */
import { afterAll } from 'vitest'
import type { AccessOptions } from '#main/access/index.ts'
import type { AccountingOptions } from '#main/accounting/index.ts'
import { createShopServices, shopHandlers } from '#main/assembly/index.ts'
import type { DocumentsOptions } from '#main/documents/index.ts'
import type { EInvoicingOptions } from '#main/einvoicing/index.ts'
import type { OnlineOptions } from '#main/online/index.ts'
import type { ProcurementOptions } from '#main/procurement/index.ts'
import type { ReportsOptions } from '#main/reports/index.ts'
import type { RestaurantOptions } from '#main/restaurant/index.ts'
import {
  AnsweredRequests,
  BackgroundJobs,
  type Db,
  RequestRouter,
  registerHandlers,
} from '#main/runtime/index.ts'
import type { SalesOptions } from '#main/sales/index.ts'
import { temporaryFolder } from './temporary-folder.ts'
import { testBrowser, testClient } from './test-client.ts'
import { openTestDatabase } from './test-database.ts'
import { testPaper } from './test-paper.ts'
import { employ, type Staff } from './test-staff.ts'

export interface TestShopOptions
  extends AccessOptions,
    Pick<AccountingOptions, 'openFile'>,
    Pick<DocumentsOptions, 'canSignEInvoices'>,
    Partial<EInvoicingOptions>,
    Partial<ProcurementOptions>,
    OnlineOptions,
    ReportsOptions,
    RestaurantOptions,
    SalesOptions {
  /** The database of an earlier shop, for a restart: its staff is there already. */
  readonly db?: Db
  /** A single user acts without signing in; with several, the test has to sign in. */
  readonly staff?: Staff
}

const allJobs: BackgroundJobs[] = []
// A test may have stopped some of these itself before a restart, so `stop` has to bear a second
// call.
afterAll(() => Promise.all(allJobs.map(jobs => jobs.stop())))

/** The service side of a shop on a database of its own, used through its request channels. */
export async function openTestShop({ staff = { owner: 'administrator' }, ...options }: TestShopOptions = {}) {
  const { db = openTestDatabase(), userDataFolder = temporaryFolder() } = options
  const jobs = new BackgroundJobs()
  allJobs.push(jobs)
  const paper = testPaper()
  // Later keys win: the paper's printing and dialogs replace any in `options`, and the jobs are
  // the ones listed above for stopping.
  const services = createShopServices(db, { ...options, ...paper.host, jobs, userDataFolder })
  const { access } = services
  // Employing the staff again would create the same user names twice in a database that is passed
  // on.
  if (!options.db) await employ(db, staff)

  const router = new RequestRouter()
  // Passed as a function, since the acting user changes when a test signs in.
  router.resolveActorsWith(() => access.authorization.getAuthenticatedUser())
  registerHandlers(router, shopHandlers(services), {
    answered: new AnsweredRequests(db),
    onActivity: () => services.accounting.passes.notify(),
  })
  return {
    db,
    userDataFolder,
    router,
    jobs,
    paper,
    ...services,
    ...testClient(router),
    openBrowser: () => testBrowser(router),
  }
}
