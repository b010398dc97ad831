import type { AiCredentials } from '#contract/assistant.ts'
import { assistantMessages } from '#contract/messages/assistant-messages.ts'
import type { Message } from '#contract/messages/message.ts'

/** Why nothing can be asked yet; undefined when all is set. */
export function missingSetting({ enabled, apiKey }: AiCredentials): Message | undefined {
  if (!enabled) return assistantMessages.assistantOff
  return apiKey ? undefined : assistantMessages.assistantWithoutKey
}
