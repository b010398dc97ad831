import type { Handler } from '#main/runtime/index.ts'
import type { ModifierService } from './modifier-service.ts'

export const modifierHandlers = (_: ModifierService): readonly Handler[] => []
