import { type Handler, handler } from '#main/runtime/index.ts'
import type { Phase5Services } from './services.ts'

export const documentsHandlers = ({ configuration, runner }: Phase5Services): readonly Handler[] => [
  handler('printing:get-config', 'printing.read', () => configuration.getConfig()),
  handler('printing:update-company', 'printing.manage', (input, user) =>
    configuration.updateCompany(input, user),
  ),
  handler('printing:update-settings', 'printing.manage', (input, user) =>
    configuration.updateSettings(input, user),
  ),
  handler('printing:list-printers', 'printing.read', () => runner.listSystemPrinters()),
]
