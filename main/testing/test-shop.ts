import type { AccessOptions } from '#main/access/index.ts'
import { createShopServices, shopHandlers } from '#main/assembly/index.ts'
import { RequestRouter, registerHandlers } from '#main/runtime/index.ts'
import { testBrowser, testClient } from './test-client.ts'
import { openTestDatabase } from './test-database.ts'
import { employ, type Staff } from './test-staff.ts'

interface TestShopOptions extends AccessOptions {
  /** A single person acts at once; of several, one has to sign in. */
  readonly staff?: Staff
}

/** The service side of a shop on a database of its own, used through its request channels. */
export async function openTestShop({ staff = { owner: 'administrator' }, ...options }: TestShopOptions = {}) {
  const db = openTestDatabase()
  const services = createShopServices(db, options)
  const { access } = services
  await employ(db, staff)

  const router = new RequestRouter()
  router.resolveActorsWith(() => access.authorization.getAuthenticatedUser())
  registerHandlers(router, shopHandlers(services))
  return { db, router, ...services, ...testClient(router), openBrowser: () => testBrowser(router) }
}
