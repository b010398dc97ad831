import type { Handler } from '#main/runtime/index.ts'
import type { Phase15Services } from './services.ts'

export const settingsHandlers = (_: Phase15Services): readonly Handler[] => []
