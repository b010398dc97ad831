import type { AiCredentials } from '#contract/assistant.ts'
import { assistantMessages } from '#contract/messages/assistant-messages.ts'

/** Why nothing can be asked yet; undefined when all is set. */
export function missingSetting({ enabled, apiKey }: AiCredentials): string | undefined {
  if (!enabled) return assistantMessages.assistantOff.en
  return apiKey ? undefined : assistantMessages.assistantWithoutKey.en
}
