import type { Handler } from '#main/runtime/index.ts'
import type { Phase6Services } from './services.ts'

export const inventoryHandlers = (_: Phase6Services): readonly Handler[] => []
