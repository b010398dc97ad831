import { defineChannels } from './channel.ts'

export const assistantChannels = defineChannels({
  aiGetConfig: { channel: 'ai:get-config', api: 'ai.getConfig', result: aiConfigSchema },
  aiUpdateConfig: {
    channel: 'ai:update-config',
    api: 'ai.updateConfig',
    request: aiCredentialsSchema,
    result: aiConfigSchema,
  },
  aiCheckHealth: { channel: 'ai:check-health', api: 'ai.checkHealth', result: aiHealthStatusSchema },
  aiComplete: {
    channel: 'ai:complete',
    api: 'ai.complete',
    request: aiCompletionRequestSchema,
    result: aiCompletionResponseSchema,
  },
})
