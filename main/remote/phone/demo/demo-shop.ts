/*
 * Assembles the demo shop from one reading of the clock, so that its times agree with each other.
 * Products come first because they price the sales; the statements and the e-invoicing errors are
 * then drawn from those sales.
 */
import { now } from '#main/runtime/index.ts'
import { demoAlerts } from './demo-alerts.ts'
import { demoCustomers, demoStatements } from './demo-customers.ts'
import { demoProducts } from './demo-products.ts'
import { demoSales } from './demo-sales.ts'
import { demoTimesFrom } from './demo-times.ts'
import { demoZatca } from './demo-zatca.ts'

export type DemoShop = ReturnType<typeof buildDemoShop>

export function buildDemoShop() {
  const times = demoTimesFrom(now())
  const products = demoProducts(times)
  const sales = demoSales(times, products)
  const customers = demoCustomers(times)
  return {
    products,
    sales,
    customers,
    statements: demoStatements(times, customers, sales),
    alerts: demoAlerts(times),
    zatca: demoZatca(sales),
  }
}
