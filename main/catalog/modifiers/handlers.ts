/*
 * Connects the modifier channels to the service. Reading asks for products.read and changing for
 * products.update; the two changes also pass on the actor, whom the service records with the
 * change.
 */
import { type Handler, handler } from '#main/runtime/index.ts'
import type { ModifierService } from './modifier-service.ts'

export const modifierHandlers = (modifiers: ModifierService): readonly Handler[] => [
  handler('modifiers:list-groups', 'products.read', () => modifiers.listGroups()),
  handler('modifiers:save-group', 'products.update', (input, actor) => modifiers.saveGroup(input, actor)),
  handler('modifiers:set-product-groups', 'products.update', (input, actor) =>
    modifiers.setProductGroups(input, actor),
  ),
  handler('modifiers:get-product-modifiers', 'products.read', ({ productId }) =>
    modifiers.getProductModifiers(productId),
  ),
]
