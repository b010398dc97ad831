/*
 * Connects the accounting channels for the status, the enabling and the accounts to the chart
 * service. Reading names accounting.read, changing an account accounting.manage, and enabling
 * both; the calls that write also pass on the actor.
 */
import { type Handler, handler } from '#main/runtime/index.ts'
import type { ChartService } from './chart-service.ts'

export const chartHandlers = (chart: ChartService): readonly Handler[] => [
  handler('accounting:status', 'accounting.read', () => chart.status()),
  handler('accounting:enable', ['accounting.manage', 'accounting.read'], (input, actor) =>
    chart.enable(input, actor),
  ),
  handler('accounting:accounts', 'accounting.read', () => chart.accounts()),
  handler('accounting:create-account', 'accounting.manage', (input, actor) =>
    chart.createAccount(input, actor),
  ),
  handler('accounting:update-account', 'accounting.manage', (input, actor) =>
    chart.updateAccount(input, actor),
  ),
]
