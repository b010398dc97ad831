import type { AiCredentials } from '#contract/assistant.ts'
import { formMessages } from '#contract/form-messages.ts'

/** Why nothing can be asked yet; undefined when all is set. */
export function missingSetting({ enabled, apiKey }: AiCredentials): string | undefined {
  if (!enabled) return formMessages.assistantOff.en
  return apiKey ? undefined : formMessages.assistantWithoutKey.en
}
