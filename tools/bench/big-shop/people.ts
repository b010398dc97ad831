/*
 * Fills the shop with the people who act in its history: an owner, a manager, two cashiers and the
 * customers. Each member of staff is represented by a request function that is bound to the
 * signed-in user, so later steps choose who acts by choosing the function. The owner must exist
 * beforehand, with the credentials of the bench.
 */
import type { AuthenticatedUser } from '#contract/access.ts'
import type { testClient } from '#main/testing/test-client.ts'
import { OWNER } from '../bench-shop.ts'

/** Sends requests as one user. */
export type Request = ReturnType<typeof testClient>['request']
export type RequestsOf = (user: AuthenticatedUser | null) => Request

export interface Staff {
  readonly owner: Request
  /** Works the evenings, and is the one who may give discounts and take returns. */
  readonly manager: Request
  readonly cashiers: readonly Request[]
}

export async function employStaff(requestsOf: RequestsOf): Promise<Staff> {
  const { password } = OWNER
  // Signing in is itself a request, sent by nobody, and its answer is the user to whom the new
  // function is bound.
  const signIn = async (username: string) =>
    requestsOf(await requestsOf(null)('auth:login', { username, password }))
  const owner = await signIn(OWNER.username)
  const roles = await owner('roles:list')
  async function employ(username: string, displayName: string, role: string): Promise<Request> {
    // Roles are found by key, since their ids belong to the database. An unknown key would give an
    // empty list.
    const roleIds = roles.filter(({ key }) => key === role).map(({ id }) => id)
    await owner('users:create', { username, displayName, password, roleIds })
    return signIn(username)
  }
  return {
    owner,
    manager: await employ('huda', 'هدى السالم', 'manager'),
    cashiers: [await employ('sami', 'Sami Nasser', 'cashier'), await employ('reem', 'ريم الفهد', 'cashier')],
  }
}

/**
 * Twelve first names and eleven families share no factor, so 132 customers pass before a pair
 * repeats, and the index in the name tells even those apart.
 */
const FIRST_NAMES = 'محمد فاطمة أحمد نورة خالد سارة عبدالله مريم Omar Layla Yusuf Amal'.split(' ')
const FAMILIES = 'العتيبي القحطاني الغامدي الحربي الشهري الدوسري Haddad Mansour Khalil Darwish Saleh'.split(
  ' ',
)

const COMPANY = {
  street: 'شارع العليا',
  buildingNumber: '1234',
  district: 'العليا',
  city: 'الرياض',
  postalCode: '12211',
}

/** Returns their ids. Every tenth is a company, which gets standard invoices. */
export async function addCustomers(request: Request, count: number): Promise<string[]> {
  const ids: string[] = []
  for (let index = 0; index < count; index++) {
    // The index is padded to a fixed length: customer 10 gets the phone 0500000010 and, as a
    // company, the 15-digit VAT number 300000000000103. For the others the spread adds nothing.
    const { id } = await request('customers:create', {
      name: `${FIRST_NAMES[index % FIRST_NAMES.length]} ${FAMILIES[index % FAMILIES.length]} ${index}`,
      phone: `05${String(index).padStart(8, '0')}`,
      ...(index % 10 === 0 && { ...COMPANY, vatNumber: `3${String(index).padStart(13, '0')}3` }),
    })
    ids.push(id)
  }
  return ids
}
