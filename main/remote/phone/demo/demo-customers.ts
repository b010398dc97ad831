/*
 * Supplies the demo shop's customers and derives an account statement for each of them from the
 * demo sales. The balances are written by hand, and a statement works back from them, so a balance
 * must already include the sales and the payment listed under it. The sales arrive newest first
 * and keep that order, on which the running balance depends.
 */
import type { PosSyncCustomer, PosSyncStatementEntry } from '../shop-views.ts'
import type { DemoSale } from './demo-sales.ts'
import type { DemoTimes } from './demo-times.ts'

export const demoCustomers = ({ iso, dayIso }: DemoTimes): PosSyncCustomer[] => [
  {
    id: 'cu-1',
    name: 'نورة الحربي',
    phone: '+966500000101',
    balanceCents: 46_700,
    creditLimitCents: 100_000,
    lastTransactionAt: iso(5),
    salesCount: 38,
    totalPurchasesCents: 412_500,
  },
  {
    id: 'cu-2',
    name: 'مطعم الجيران',
    phone: '+966500000102',
    balanceCents: 152_000,
    creditLimitCents: 150_000,
    lastTransactionAt: iso(8),
    salesCount: 64,
    totalPurchasesCents: 1_874_000,
  },
  {
    id: 'cu-3',
    name: 'عبدالله القحطاني',
    phone: '+966500000103',
    balanceCents: 0,
    creditLimitCents: 50_000,
    lastTransactionAt: dayIso(2, 17),
    salesCount: 21,
    totalPurchasesCents: 96_300,
  },
  {
    id: 'cu-4',
    name: 'سارة الدوسري',
    phone: '+966500000104',
    balanceCents: 8500,
    creditLimitCents: 30_000,
    lastTransactionAt: dayIso(3, 20),
    salesCount: 12,
    totalPurchasesCents: 54_800,
  },
  {
    id: 'cu-5',
    name: 'فهد الشمري',
    phone: '+966500000105',
    balanceCents: 23_000,
    creditLimitCents: 75_000,
    lastTransactionAt: dayIso(6, 10),
    salesCount: 17,
    totalPurchasesCents: 138_200,
  },
]

/**
 * A statement line whose balance isn't known yet; withBalances adds it once the order is settled.
 */
type Movement = Omit<PosSyncStatementEntry, 'balanceAfterCents'>

/** By customer, newest first. */
export function demoStatements(
  { dayIso }: DemoTimes,
  customers: readonly PosSyncCustomer[],
  sales: readonly DemoSale[],
): ReadonlyMap<string, readonly PosSyncStatementEntry[]> {
  const payment: Movement = {
    id: 'pay-1',
    date: dayIso(3, 17),
    kind: 'payment',
    reference: 'RCP-000212',
    amountCents: -20_000,
  }
  const statementOf = ({ id, balanceCents }: PosSyncCustomer) => {
    const bought = sales.filter(sale => sale.customerId === id).map(movementOf)
    // The payment goes last because it is three days old and the purchase of cu-1 only five hours;
    // withBalances needs the newest first. A customer without movements gets an empty statement.
    return withBalances(balanceCents, id === 'cu-1' ? [...bought, payment] : bought)
  }
  return new Map(customers.map(customer => [customer.id, statementOf(customer)]))
}

const movementOf = (sale: DemoSale): Movement => ({
  id: sale.id,
  date: sale.completedAt,
  kind: 'sale',
  reference: sale.invoiceNumber,
  amountCents: sale.totalCents,
})

/** The newest movement ends at today's balance. */
function withBalances(balanceCents: number, movements: readonly Movement[]): PosSyncStatementEntry[] {
  // Walks back in time. For cu-1 the sale of 4400 ends at 46,700, so the payment of -20,000 before
  // it ended at 42,300. An entry takes its balance before its own amount is subtracted; the other
  // way round, the newest would no longer end at today's balance.
  let balanceAfterCents = balanceCents
  return movements.map(movement => {
    const entry = { ...movement, balanceAfterCents }
    balanceAfterCents -= movement.amountCents
    return entry
  })
}
