import { type Handler, handler } from '#main/runtime/index.ts'
import { checkHealth } from './check-health.ts'
import { complete } from './complete.ts'
import type { AssistantServices } from './services.ts'

/** Each request reads the settings anew, so a change holds from the next one on. */
export const assistantHandlers = ({ settings }: AssistantServices): readonly Handler[] => [
  handler('ai:get-config', 'ai.configure', () => settings.getAiConfig()),
  handler('ai:update-config', 'ai.configure', (input, actor) => settings.updateAiConfig(input, actor)),
  handler('ai:check-health', 'ai.use', () => checkHealth(settings.getAiCredentials())),
  handler('ai:complete', 'ai.use', request => complete(settings.getAiCredentials(), request)),
]
