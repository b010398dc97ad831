import type { Handler } from '#main/runtime/index.ts'
import type { Phase3Services } from '../services.ts'

export const referenceHandlers = (
  _: Pick<Phase3Services, 'category' | 'brand' | 'unit'>,
): readonly Handler[] => []
