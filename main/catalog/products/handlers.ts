/*
 * Binds each product channel to the permission it needs and to a call of the product service.
 * Reads pass on the request alone; writes add the actor, whom the service records with the change.
 * Enabling has no permission of its own: it needs 'products.disable', as disabling does.
 */
import { type Handler, handler } from '#main/runtime/index.ts'
import type { ProductService } from './product-service.ts'

export const productHandlers = (product: ProductService): readonly Handler[] => [
  handler('products:list', 'products.read', query => product.list(query)),
  handler('products:get', 'products.read', id => product.getById(id)),
  handler('products:get-image', 'products.read', id => product.getImage(id)),
  handler('products:find-by-barcode', 'products.read', barcode => product.findByBarcode(barcode)),
  handler('products:create', 'products.create', (input, actor) => product.create(input, actor)),
  handler('products:update', 'products.update', (input, actor) => product.update(input, actor)),
  handler('products:disable', 'products.disable', (id, actor) => product.setActive(id, false, actor)),
  handler('products:enable', 'products.disable', (id, actor) => product.setActive(id, true, actor)),
]
