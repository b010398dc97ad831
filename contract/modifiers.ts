import { z } from 'zod'
import { defineChannels } from './channel.ts'

export const modifiersChannels = defineChannels({
  modifiersListGroups: {
    channel: 'modifiers:list-groups',
    api: 'modifiers.listGroups',
    result: z.array(modifierGroupSummarySchema),
  },
  modifiersSaveGroup: {
    channel: 'modifiers:save-group',
    api: 'modifiers.saveGroup',
    request: saveModifierGroupInputSchema,
    result: modifierGroupSummarySchema,
  },
  modifiersSetProductGroups: {
    channel: 'modifiers:set-product-groups',
    api: 'modifiers.setProductGroups',
    request: setProductModifierGroupsInputSchema,
    args: ['productId', 'groupIds'],
    answer: 'ok',
  },
  modifiersGetProductModifiers: {
    channel: 'modifiers:get-product-modifiers',
    api: 'modifiers.getProductModifiers',
    request: setProductModifierGroupsInputSchema.pick({ productId: true }),
    args: ['productId'],
  },
})
