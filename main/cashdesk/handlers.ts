/*
 * Ties each request of the desk to a permission and to a method of the shift or the cash service,
 * passing on the actor where the method needs one. 'shifts:current' answers like 'shifts:status'
 * but is open to any user. 'cash:transact' picks its permission from the kind in the input, so
 * adjustments can be granted separately.
 */
import { type Handler, handler } from '#main/runtime/index.ts'
import type { CashDeskServices } from './services.ts'

export const cashDeskHandlers = ({ shifts, cash }: CashDeskServices): readonly Handler[] => [
  handler('shifts:status', 'shifts.read', (_, actor) => shifts.status(actor)),
  handler('shifts:current', 'any user', (_, actor) => shifts.status(actor)),
  handler('shifts:start', 'shifts.open', (input, actor) => shifts.start(input, actor)),
  handler('shifts:end', 'shifts.close', (input, actor) => shifts.end(input, actor)),
  handler('shifts:get', 'shifts.read', id => shifts.get(id)),
  handler('shifts:list', 'shifts.read', query => shifts.list(query)),
  handler('shifts:report', 'shifts.read', () => shifts.report()),
  handler('shifts:get-settings', 'shifts.read', () => shifts.getSettings()),
  handler('shifts:update-settings', 'shifts.manage', (input, actor) => shifts.updateSettings(input, actor)),

  handler('cash:status', 'cash.read', () => cash.status()),
  handler('cash:open', 'cash.open', (input, actor) => cash.openSession(input, actor)),
  handler(
    'cash:transact',
    ({ kind }) => (kind === 'adjustment' ? 'cash.adjust' : 'cash.transact'),
    (input, actor) => cash.recordTransaction(input, actor),
    { answerAgain: ({ sessionId }) => cash.getSession(sessionId) },
  ),
  handler('cash:close', 'cash.close', (input, actor) => cash.closeSession(input, actor), {
    // closeSession keeps no answer, so a repeated request reads the session here instead of being
    // refused because it is already closed.
    answerAgain: ({ sessionId }) => cash.getSession(sessionId),
  }),
  handler('cash:get', 'cash.read', id => cash.getSession(id)),
  handler('cash:list', 'cash.read', query => cash.listSessions(query)),
  handler('cash:report', 'cash.read', () => cash.report()),
]
