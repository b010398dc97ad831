/*
 * Sends the provider a one-token request and turns the outcome into a status. Credentials that
 * lack a setting are answered before the clock starts, so that result has no latency. Otherwise
 * the outcome becomes a finding, to which checkHealth adds the latency and the time.
 */
import type { AiCredentials, AiHealthStatus } from '#contract/assistant.ts'
import { assistantMessages } from '#contract/messages/assistant-messages.ts'
import { now, recordError } from '#main/runtime/index.ts'
import { missingSetting } from './missing-setting.ts'
import { askProvider } from './provider.ts'

type Finding = Pick<AiHealthStatus, 'status' | 'message'>

/** Asks the provider for one word. Whatever goes wrong is a status, not a failed request. */
export async function checkHealth(credentials: AiCredentials): Promise<AiHealthStatus> {
  const missing = missingSetting(credentials)
  if (missing) return { status: 'not_configured', message: missing.en, lastChecked: now() }
  const start = performance.now()
  const finding = await askProvider(credentials, {
    model: credentials.model,
    messages: [{ role: 'user', content: 'ping' }],
    max_tokens: 1,
  }).then((): Finding => ({ status: 'healthy', message: 'OmniRoute connection successful' }), findingOf)
  return { ...finding, latency: Math.round(performance.now() - start), lastChecked: now() }
}

function findingOf(failure: Error): Finding {
  const { message } = failure
  // The order counts: a text with both "403" and "network" is an auth_error.
  if (/\b40[13]\b|authentication/.test(message))
    return { status: 'auth_error', message: assistantMessages.assistantKeyRefused.en }
  if (/ECONNREFUSED|ENOTFOUND|network/.test(message))
    return { status: 'network_error', message: assistantMessages.assistantUnreachable.en }
  // Only a failure that fits neither case above is recorded, and its own text becomes the message.
  recordError('ai', failure)
  return { status: 'unhealthy', message }
}
