import { type Handler, handler } from '#main/runtime/index.ts'
import type { Recovery } from './recovery.ts'

/** Open to all: whoever may restore a backup stands in the database that can't be read. */
export const recoveryHandlers = (recovery: Recovery): readonly Handler[] => [
  handler('recovery:examine', 'none', () => recovery.examine()),
  handler('recovery:reopen', 'none', () => recovery.reopen()),
  handler('recovery:offer', 'none', () => recovery.offer()),
  handler('recovery:go-back', 'none', input => recovery.goBack(input)),
  handler('recovery:begin-anew', 'none', input => recovery.beginAnew(input)),
  handler('recovery:return', 'none', () => recovery.returnToOther()),
]
