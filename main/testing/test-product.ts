/*
 * Puts a product into a test's shop over its request channels, with the first unit that the shop
 * lists.
 */
import { randomUUID } from 'node:crypto'
import type { z } from 'zod'
import type { createProductInputSchema } from '#contract/products.ts'
import type { testClient } from './test-client.ts'

/** Creates a product and returns its id. */
export async function createProduct(
  { request }: Pick<ReturnType<typeof testClient>, 'request'>,
  fields: Partial<z.input<typeof createProductInputSchema>> = {},
): Promise<string> {
  const [unit] = await request('units:list', {})
  // A random SKU keeps several products of one test apart; without a unit, `unitId` stays
  // undefined.
  const needed = { sku: randomUUID(), name: 'Tea', unitId: unit?.id, purchasePrice: 0, sellingPrice: 0 }
  const { id } = await request('products:create', { ...needed, ...fields })
  return id
}
